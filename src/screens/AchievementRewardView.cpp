// Announces an achievement as soon as it is reached: slides in from the side, and leaves by itself.

#include "engine/scene/Resources.h"
#include "meta/AchievementsManager.h"
#include "screens/BankView.h"
#include "ui/BaseKestrevPopup.h"
#include "ui/PopupManager.h"
#include "ui/ScreenManager.h"
#include "ui/toolkit/AnimationBehaviour.h"

class AchievementRewardView : public BaseKestrevPopup, public IAchievementRewardView {
    FIELDS(AchievementRewardView, BaseKestrevPopup, nameLabel, descriptionLabel, icon, rewardValue, animation)

    void Init(const AchievementRewardViewData& data) override {
        nameLabel->SetText(data.Name);
        descriptionLabel->SetText(data.Description);
        rewardValue->SetText(BankView::GainText(data.Coins));
        icon->SetPiece(data.Image);
    }

    // Closes when the screen changes: on the next one, it might cover a button.
    void OnEnable() override {
        BaseKestrevPopup::OnEnable();
        Subscribe(screenManager->ScreenChangeInited, [this](GUIScreenType) { HideImmediately(); });
    }
    void OnStart() override {}  // the base class would undo the position set by Show

    // Called again with new contents if another achievement is reached meanwhile.
    void Show(Action onFinished, bool, float delay) override {
        // In pixels above the usual place, where the result popup has free space.
        constexpr float BELOW_COIN_COUNTER = 434;
        BaseKestrevPopup::Show(std::move(onFinished), true, delay);
        const Vector2 belowAbilityCards(0, -214);
        Get<Element>()->SetAnchoredPosition(
            popupManager->IsPopupActive(PopupType::Result) ? Vector2(0, BELOW_COIN_COUNTER)
            : screenManager->ActiveScreen() == GUIScreenType::UpgradeAbilitiesKestrev ? belowAbilityCards
                                                                                      : Vector2(0));
        animation->Show(false, {});
        leaving.Stop();
        leaving = StartRoutine([this]() -> Routine {
            constexpr float DURATION = 2.5f;
            co_await Seconds(DURATION);
            animation->Hide(false, [this] { HideImmediately(); });
        });
    }

private:
    Ref<Label> nameLabel, descriptionLabel, rewardValue;
    Ref<Image> icon;
    Ref<AnimationBehaviourVisibility> animation;
    RoutineHandle leaving;
};
REGISTER(AchievementRewardView)
