#include "ui/BaseScreenView.h"

UNNAMED(BaseScreenView)
UNNAMED(BaseOneButtonView)

void BaseOneButtonView::Register() {
    button->OnClick.Subscribe(this, &BaseOneButtonView::OnClick);
}
void BaseOneButtonView::Unregister() {
    if (button) button->OnClick.Unsubscribe(this, &BaseOneButtonView::OnClick);
}
