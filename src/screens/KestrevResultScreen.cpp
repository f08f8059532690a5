// The result of a side show (that of a campaign stage is ResultScreenKestrav): a plain list of what was won,
// and the way into the same show again.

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
    FIELDS(KestrevResultScreen, BaseKestrevScreen, winner, bill, rewardText, rewardContainer,
           coinsStartPosition, coinsEndPosition)
    CALLS(KestrevResultScreen, OnContinueButtonClick, OnGetRewardButtonClick, OnAgainButtonClick)

    void OnEnable() override {
        PlayMusic(Theme::Break);
        const bool isForTwo = gameManager->CurrentGameType == GameType::VSHuman;
        Fighters::Show(*winner,
                       isForTwo
                           ? levelsManager->SelectedCharacter(gameManager->WinnerOfTwo)->CharacterNameType()
                           : statisticsManager->LastCharacterNameType(),
                       "winning_2");
        UpdateRewardValue();
        if (rewardsManager->Reward().empty())
            bill->SetAnchoredPosition(Vector2(0));  // it has the sheet alone
        if (Ref<CustomAdvertisingManager> ads = CustomAdvertisingManager::InstanceIfExist())
            ads->LockAd(AdModule::Banner, "hardcode");
        Hear(RewardsManager::OnReceiveReward, [this](RewardType type) {
            if (type == RewardType::Coins) BankView::SendCoins(*coinsStartPosition, coinsEndPosition);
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
        constexpr float SLIDES = 0.4f;  // to the middle: the prize has left its side empty
        Tween::To(
            this, SLIDES, [this](Vector2 place) { bill->SetAnchoredPosition(place); },
            bill->AnchoredPosition(), Vector2(0))
            .SetEase(Ease::InOutSine);
    }
    // Nobody has to ask for what he has won.
    void OnAgainButtonClick() {
        rewardsManager->EnrollReward();
        gameManager->StartGame();
    }
    void OnContinueButtonClick() {
        rewardsManager->EnrollReward();
        auto openMenu = [] { screenManager->ShowScreen(GUIScreenType::MenuKestrev, {}, false, true); };
        screenManager->HideCurrentScreen(true, openMenu, true);
    }

    Ref<Skeleton> winner;  // or whoever has played
    Ref<Element> bill;
    Ref<Label> rewardText;
    Ref<SceneObject> rewardContainer, coinsStartPosition, coinsEndPosition;
};
REGISTER(KestrevResultScreen)
