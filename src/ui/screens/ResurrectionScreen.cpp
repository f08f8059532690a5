/*
 * Handles the refusal of a resurrection offer. The button and the back key both end in
 * NoButton_OnClick, which closes the popup and then raises OnNoAdSelected; the button is connected
 * only while the popup is enabled.
 */
#include "ui/screens/ResurrectionScreen.h"

#include "engine/scene/Resources.h"

void ResurrectionScreen::Describe(Class<ResurrectionScreen>& c) {
    c.Extends<BaseKestrevPopup>();
    c.Field("watchAdButton", &ResurrectionScreen::watchAdButton);
    c.Field("noButton", &ResurrectionScreen::noButton);
}
REGISTER(ResurrectionScreen)

void ResurrectionScreen::OnEnable() {
    BaseKestrevPopup::OnEnable();
    noButton->OnClick.Subscribe(this, &ResurrectionScreen::NoButton_OnClick);
}

void ResurrectionScreen::OnDisable() {
    BaseKestrevPopup::OnDisable();
    noButton->OnClick.Unsubscribe(this, &ResurrectionScreen::NoButton_OnClick);
}

// What lies above the offer takes the key first.
void ResurrectionScreen::OnAndroidBackButtonClicked() {
    if (IsActivePopup()) NoButton_OnClick();
}

void ResurrectionScreen::NoButton_OnClick() {
    HapticSelect();
    // Hiding comes first, so listeners are told after the popup has been asked to close.
    HideImmediately();
    OnNoAdSelected();
}
