#include "ui/BaseScreenView.h"

#include "engine/scene/Resources.h"
#include "services/ads/CustomAdvertisingManager.h"

UNNAMED(BaseScreenView)
UNNAMED(BaseOneButtonView)

void BaseScreenView::ForVideo(std::function<void()> reward) {
    Ref<CustomAdvertisingManager> videos = CustomAdvertisingManager::Instance();
    Ref<BaseScreenView> self = this;
    videos->ShowVideo(
        [self, reward = std::move(reward)](bool isWatched) {
            if (self && isWatched) reward();
        },
        "Default");
}

void BaseOneButtonView::OnEnable() {
    Hear(button->OnClick, &BaseOneButtonView::OnClick);
}
