// Comes in from the side when an award was won, whatever is going on, and leaves by itself.

#include "engine/scene/Resources.h"
#include "meta/AchievementsManager.h"
#include "ui/BaseKestrevPopup.h"
#include "ui/toolkit/AnimationBehaviour.h"

class AchievementRewardView : public BaseKestrevPopup, public IAchievementRewardView {
    FIELDS(AchievementRewardView, BaseKestrevPopup, nameLabel, icon, rewardValue, animation)

    void Init(const AchievementRewardViewData& data) override {
        nameLabel->SetText(data.Name);
        rewardValue->SetText(Format("+{0}", data.Coins));
        icon->SetPiece(data.Image);
    }

    // Another one that is won meanwhile takes its place.
    void Show(Action onFinished, bool, float delay) override {
        BaseKestrevPopup::Show(std::move(onFinished), true, delay);
        animation->Show(false, {});
        leaving.Stop();
        leaving = StartRoutine([](AchievementRewardView* self) -> Routine {
            constexpr float DURATION = 2.5f;
            co_await Seconds(DURATION);
            self->animation->Hide(false, [self] { self->HideImmediately(); });
        }(this));
    }

private:
    Ref<Label> nameLabel, rewardValue;
    Ref<Image> icon;
    Ref<AnimationBehaviourVisibility> animation;
    RoutineHandle leaving;
};
REGISTER(AchievementRewardView)
