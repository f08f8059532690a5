#include "ui/BaseScreenView.h"

UNNAMED(BaseScreenView)
UNNAMED(BaseOneButtonView)

void BaseScreenView::OnDisable() {
    for (Connection& connection : std::exchange(heard, {})) connection.End();
}

void BaseOneButtonView::OnEnable() {
    Hear(button->OnClick, [this] { OnClick(); });
}
