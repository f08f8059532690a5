/*
 * Connects a view's single button to its OnClick handler and disconnects it again.
 */
#include "ui/screens/BaseScreenView.h"


void BaseOneButtonView::Describe(Class<BaseOneButtonView>& c) {
    c.Extends<BaseScreenView>();
    c.Field("button", &BaseOneButtonView::button);
}

void BaseOneButtonView::Register() {
    button->OnClick.Subscribe(this, &BaseOneButtonView::OnClick);
}
void BaseOneButtonView::Unregister() {
    // The button may be missing here, whereas Register requires it.
    if (button) button->OnClick.Unsubscribe(this, &BaseOneButtonView::OnClick);
}
