/*
 * Passes a button's click on to OnClick, and a video's result on to a reward.
 */
#include "ui/BaseScreenView.h"

#include "engine/scene/Resources.h"
#include "services/ads/CustomAdvertisingManager.h"

DEFINE_FIELDS(BaseScreenView)
DEFINE_FIELDS(BaseOneButtonView)

void BaseScreenView::ForVideo(std::function<void()> reward) {
    Ref<CustomAdvertisingManager> videos = CustomAdvertisingManager::Instance();
    // Checked again when the video ends: reward may use the view, which can be gone by then.
    Ref<BaseScreenView> self = this;
    videos->ShowVideo(
        [self, reward = std::move(reward)](bool isWatched) {
            if (self && isWatched) reward();
        },
        "Default");
}

void BaseOneButtonView::OnEnable() {
    Subscribe(button->OnClick, &BaseOneButtonView::OnClick);
}
