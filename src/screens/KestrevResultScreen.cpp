// The result of a side show, or of a duel between two players: the score or the winner, the reward, and
// a button to play again. ResultScreenKestrav shows the result of a campaign stage.

#include "engine/scene/Resources.h"
#include "flow/GameManager.h"
#include "game/characters/Character.h"
#include "game/match/GameType.h"
#include "game/match/LevelsManager.h"
#include "meta/RewardsManager.h"
#include "meta/StatisticsManager.h"
#include "screens/BankView.h"
#include "screens/Fighters.h"
#include "services/ads/CustomAdvertisingManager.h"
#include "sound/Music.h"
#include "ui/BaseKestrevScreen.h"
#include "ui/ScreenManager.h"

class KestrevResultScreen : public BaseKestrevScreen {
public:
    FIELDS(KestrevResultScreen, BaseKestrevScreen, winner, scoreboard, rewardText, rewardContainer,
           coinsStartPosition, coinsEndPosition)
    CALLS(KestrevResultScreen, OnContinueButtonClick, OnGetRewardButtonClick, OnAgainButtonClick)

    void OnEnable() override {
        PlayMusic(Theme::Break);
        const bool isForTwo = gameManager->CurrentGameType == GameType::VSHuman;
        Fighters::Show(
            *winner,
            isForTwo ? levelsManager->SelectedCharacter(gameManager->TwoPlayerWinner)->CharacterNameType()
                     : statisticsManager->LastCharacterNameType(),
            "winning_2");
        UpdateRewardValue();
        if (rewardsManager->Reward().empty())
            scoreboard->SetAnchoredPosition(Vector2(0));  // centred, as no reward is beside it
        if (Ref<CustomAdvertisingManager> ads = CustomAdvertisingManager::InstanceIfExist())
            ads->LockAd(AdModule::Banner, "hardcode");
        Subscribe(RewardsManager::OnReceiveReward, [this](RewardType type) {
            if (type == RewardType::Coins) BankView::PlayCoinFlight(*coinsStartPosition, coinsEndPosition);
        });
    }
    void OnDisable() override {
        if (Ref<CustomAdvertisingManager> ads = CustomAdvertisingManager::InstanceIfExist())
            ads->UnlockAd(AdModule::Banner, "hardcode");
    }
    void AndroidBackButtonPressed() override { OnContinueButtonClick(); }

private:
    void UpdateRewardValue() {
        std::vector<std::string> texts;
        for (const StageRewardItem& item : rewardsManager->Reward()) texts.push_back(item.Text());
        rewardText->SetText(Join(texts, ", "));
        rewardContainer->SetActive(!texts.empty());
    }
    void OnGetRewardButtonClick() {
        rewardsManager->EnrollReward();
        UpdateRewardValue();
        constexpr float SLIDES = 0.4f;  // seconds; the panel slides to the centre once the reward is gone
        Tween::To(
            this, SLIDES, [this](Vector2 place) { scoreboard->SetAnchoredPosition(place); },
            scoreboard->AnchoredPosition(), Vector2(0))
            .SetEase(Ease::InOutSine);
    }
    // All buttons grant the reward.
    void OnAgainButtonClick() {
        rewardsManager->EnrollReward();
        gameManager->StartGame();
    }
    void OnContinueButtonClick() {
        rewardsManager->EnrollReward();
        auto openMenu = [] { screenManager->ShowScreen(GUIScreenType::MenuKestrev, {}, false, true); };
        screenManager->HideCurrentScreen(true, openMenu, true);
    }

    Ref<Skeleton> winner;  // with one player: that player's fighter
    Ref<Element> scoreboard;
    Ref<Label> rewardText;
    Ref<SceneObject> rewardContainer, coinsStartPosition, coinsEndPosition;
};
REGISTER(KestrevResultScreen)
