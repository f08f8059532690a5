#include "ui/BaseScreenView.h"

#include "engine/scene/Resources.h"

UNNAMED(BaseScreenView)
UNNAMED(BaseOneButtonView)

void BaseOneButtonView::OnEnable() {
    Hear(button->OnClick, &BaseOneButtonView::OnClick);
}
