/*
 * Gives full screens their default behaviour. Showing and hiding just switch the object on or off
 * and call onFinished before returning, so an override that animates must make that call itself
 * later. Leaving for the menu goes through ScreenManager, after an ad if a placement is given.
 */
#include "ui/BaseKestrevScreen.h"

#include "engine/scene/Resources.h"
#include "services/ads/CustomAdvertisingManager.h"
#include "ui/ScreenManager.h"
#include "ui/toolkit/Entrance.h"

DEFINE_FIELDS(BaseKestrevScreen)

void BaseKestrevScreen::OnWake() {
    rectTransform = Get<Element>();
    VisibilityComponent = Get<IVisibilityComponent>();
}

void BaseKestrevScreen::Show(Action onFinished, bool immediately, float) {
    Object().SetActive(true);
    if (!immediately) PlayEntrance();
    if (onFinished) onFinished();
}

void BaseKestrevScreen::PlayEntrance() {
    constexpr float TRANSITION_SECONDS = 0.2f;  // until the opening transition reveals the screen
    Entrance::Play(Object(), screenManager->IsTransitionVisible() ? TRANSITION_SECONDS : 0);
}

void BaseKestrevScreen::Hide(Action onFinished, bool, float) {
    Object().SetActive(false);
    if (onFinished) onFinished();
}

void BaseKestrevScreen::GoToMenu(const std::string& placement) const {
    // Captures nothing of this screen, so it can still run if the screen has gone when the ad
    // ends.
    auto open = [] { screenManager->HideCurrentAndShow(GUIScreenType::MenuKestrev, {}, true); };
    if (placement.empty()) return open();
    CustomAdvertisingManager::Instance()->ShowInterstitial(placement, open);
}

REGISTER(InputBlockerController)

void InputBlockerController::OnEnable() {
    Subscribe(ScreenManager::OnUiInputBlocked, &InputBlockerController::BlockInput);
}
