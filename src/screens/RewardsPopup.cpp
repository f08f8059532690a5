/*
 * Shows the coins and the ability waiting in the rewards manager, then pays them out and closes.
 * Init fills the window, and OnEnable listens for received rewards, to answer them with a sound
 * and a flight. Continuing by hand and doubling the coins for a video both end in ContinueClicked,
 * where isTaken lets a single run of Close through. Close fades the window, has the manager enroll
 * the reward and raises OnRewardsReceived once it has hidden the popup.
 */
#include "screens/RewardsPopup.h"

#include "engine/scene/Resources.h"
#include "game/abilities/AbilitySettings.h"
#include "meta/AbilitiesManager.h"
#include "meta/RewardsManager.h"
#include "meta/StatisticsManager.h"
#include "meta/TutorialManager.h"
#include "screens/BankView.h"
#include "services/ads/CustomAdvertisingManager.h"
#include "sound/Sounds.h"
#include "ui/CoinsRewardSettings.h"
#include "ui/ScreenManager.h"

REGISTER(RewardsPopup)

Event<AbilityType, Vector3, float, float, Ease> RewardsPopup::OnReceiveAbilityReward;
Event<> RewardsPopup::OnRewardsReceived;

void RewardsPopup::OnEnable() {
    BaseKestrevPopup::OnEnable();
    // The event carries just the type of the reward, so the ability comes from abilityType. Init
    // has to have stored it before an ability unlock arrives.
    Subscribe(RewardsManager::OnReceiveReward, [this](RewardType type) {
        const Ref<CoinsRewardSettings> flight = screenManager->CoinsRewardSettings();
        Sounds::PlayAudioWithKey("reward_received");
        if (type == RewardType::AbilityUnlock)
            OnReceiveAbilityReward(abilityType, abilitiesStartPositionTransform->Object().Position(),
                                   flight->CoinsMoveDuration(), flight->DelayBeforeDisablingCoinsOnReachEnd(),
                                   flight->CoinsMoveEase());
        if (type == RewardType::Coins) BankView::PlayCoinFlight(coinsStartPositionTransform->Object());
    });
}

void RewardsPopup::Init(bool isWin) {
    winArtObject->SetActive(isWin);
    loseArtObject->SetActive(!isWin);
    const int coins = rewardsManager->RegisteredCoins();
    coinsContainerObject->SetActive(coins > 0);
    coinsLabel->SetText(BankView::GainText(coins));
    // Hidden first, so that an ability shown by an earlier call doesn't stay when the loop finds
    // none.
    abilityContainerObject->SetActive(false);
    newAbilitySign->SetActive(false);
    // Items that aren't ability unlocks, or whose ability has no settings, are skipped. If several
    // unlocks are pending, the last one overwrites the others.
    for (const StageRewardItem& item : rewardsManager->Reward()) {
        Ref<AbilitySettingsBase> settings = abilitiesManager->GetAbilitySettings(item.abilityType);
        if (item.rewardType != RewardType::AbilityUnlock || !settings) continue;
        abilityType = item.abilityType;
        abilityImage->SetPiece(settings->abilityUpgradeImage);
        abilityNameLabel->SetKey(settings->abilityName);
        abilityLineLabel->SetKey(settings->abilityDescription);
        abilityContainerObject->SetActive(true);
        newAbilitySign->SetActive(true);  // replaces the victory art, which the result popup has shown
        winArtObject->SetActive(false);
    }

    const bool canDouble = coins > 0 && !TutorialManager::Instance()->IsTutorialActive() &&
                           CustomAdvertisingManager::CanShowVideo();
    doubleRewardForAdButton->Object().SetActive(canDouble);
    // With the offer visible, the continue button keeps its place beside it. Otherwise it moves to
    // x = 0 at the same height.
    if (canDouble) return StatisticsManager::SendFirebaseGdAnalytics("double_stage_reward_show");
    Ref<Element> button = continueButton->Get<Element>();
    button->SetAnchoredPosition({0, button->AnchoredPosition().y});
}

void RewardsPopup::ContinueClicked() {
    // The exchange returns the old value: the first call gets false and goes on, a second one gets
    // true and stops, so the reward is enrolled once.
    if (std::exchange(isTaken, true)) return;
    continueButton->SetInteractable(false);
    doubleRewardForAdButton->SetInteractable(false);
    StartRoutine(Close());
    if (!TutorialManager::Instance()->IsAllTutorialsComplete())
        TutorialManager::SendTutorialAnalytics("tutor_reward_close");
}

static void FadeOut(const Ref<CanvasGroup>& group, float seconds) {
    Tween::To(group, seconds, [group](float alpha) { group->SetAlpha(alpha); }, group->Alpha(), 0.f);
}

// The fades run alongside the routine. The groups are gone after 0.3 s and the payment follows at
// 0.4 s. With a delay of 1 s in the flight settings, hiding begins at 0.4 + 1 + 0.3 = 1.7 s.
Routine RewardsPopup::Close() {
    constexpr float BUTTONS_FADE = 0.3f, UNTIL_PAID = 0.4f, REWARDS_FADE = 0.1f, AFTER_FLIGHT = 0.3f;
    for (const Ref<CanvasGroup>& group : canvasGroupsToFade) FadeOut(group, BUTTONS_FADE);
    co_await Seconds(UNTIL_PAID);
    FadeOut(rewardsContainer, REWARDS_FADE);
    rewardsManager->EnrollCurrentReward();
    Move(false);  // moves the popup out of view, to show where the rewards fly
    co_await Seconds(screenManager->CoinsRewardSettings()->DelayBeforeDisablingCoinsOnReachEnd() +
                     AFTER_FLIGHT);
    Hide([] { OnRewardsReceived(); }, true);
}

// The coins are doubled at once; the counting only shows it.
void RewardsPopup::DoubleRewardForAdClicked() {
    if (isTaken) return;
    ForVideo([this] {
        // Checked again, because the player may have continued while the video loaded. The reward
        // would then be enrolled already, or about to be.
        if (isTaken) return;
        // The buttons are locked while the coins count up, but isTaken stays false, or
        // ContinueClicked would return at once when the counting ends.
        continueButton->SetInteractable(false);
        doubleRewardForAdButton->SetInteractable(false);
        // Read before doubling, since the label counts from the old amount: 50 coins run from 50
        // to 100.
        const int before = rewardsManager->RegisteredCoins();
        rewardsManager->DoubleCoins();
        BankView::Count(this, before, 2 * before, [this](int coins) {
            coinsLabel->SetText(BankView::GainText(coins));
        }).OnComplete([this] { ContinueClicked(); });
        StatisticsManager::SendFirebaseGdAnalytics("proposal_double_stage_reward");
        StatisticsManager::SendFirebaseGdAnalytics("double_stage_reward_use");
    });
}
