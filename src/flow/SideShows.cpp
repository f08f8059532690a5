// Handles the results of side shows, the mini-games for points: totals, high scores, the reward, and the next
// screen.

#include "flow/GameManager.h"
#include "game/match/LevelsManager.h"
#include "game/modes/Zombies.h"
#include "meta/MicroachievementsManager.h"
#include "meta/RewardsManager.h"
#include "meta/StatisticsManager.h"
#include "ui/ScreenManager.h"

class SideShows : public Component {
public:
    FIELDS(SideShows, Component)
    void OnEnable() override {
        PayOwedCoins();  // in case the game was closed during a side show
        Subscribe(Level::OnScored, &SideShows::CountPoints);
        Subscribe(Level::OnCoinsFound, [](int coins) { StatisticsManager::Instance()->AddCoins(coins); });
        Subscribe(Level::OnDecided, &SideShows::HandleResult);
        Subscribe(GameManager::OnMatchLeft, &SideShows::PayOwedCoins);
        Subscribe(Level::OnStageLevelEnd, &SideShows::ShowNextScreen);
    }

private:
    static void CountPoints(int points);
    static void StoreHighScore(GameType type, int score);
    static void CountZombies(const LevelZombies& show, bool isWon);
    static void HandleResult(bool isWon);
    static void PayOwedCoins();
    static void ShowNextScreen(bool isWon);
};
REGISTER(SideShows)

static constexpr const char* OWED_COINS = "owed_show_coins";  // unpaid coins of the current or last side show

static Ref<LevelForPoints> CurrentShow() {
    return LevelsManager::Instance()->CurrentLevel().As<LevelForPoints>();
}

// True if the result screen follows. It doesn't if the zombies have won: the offer of a revival has already
// made that clear.
static bool HasResultScreen(const LevelForPoints& show, bool isWon) {
    return isWon || show.GameType() != GameType::Zombies;
}

void SideShows::CountPoints(int points) {
    Ref<StatisticsManager> profile = StatisticsManager::Instance();
    Ref<MicroachievementsManager> awards = MicroachievementsManager::Instance();
    const GameType type = LevelsManager::Instance()->LastGameType();
    // Store everything now, so that it counts even if the player leaves the match.
    if (type == GameType::AppleShoot) {
        profile->SetFruitsSmashed(profile->FruitsSmashed() + points);
        awards->CheckLevelAchievementReaching(MicroachievementType::Fruitslayer, profile->FruitsSmashed());
    }
    if (type == GameType::BirdsHunt) {
        profile->SetBirdsKilled(profile->BirdsKilled() + points);
        awards->CheckLevelAchievementReaching(MicroachievementType::GreatHunt, profile->BirdsKilled());
    }
    const Ref<LevelForPoints> show = CurrentShow();
    if (!show) return;
    if (show->IsNewRecord()) StoreHighScore(type, show->Score());
    CustomPlayerPrefs::SetInt(OWED_COINS, RewardsManager::ScaleReward(show->Prize()));
}

void SideShows::HandleResult(bool isWon) {
    Ref<LevelForPoints> show = CurrentShow();
    if (!show) return;
    if (!HasResultScreen(*show, isWon)) {
        PayOwedCoins();
    } else if (const int coins = CustomPlayerPrefs::GetCount(OWED_COINS); coins > 0) {
        CustomPlayerPrefs::SetInt(OWED_COINS, 0);
        RewardsManager::Instance()->SetStageReward(StageRewardItem{RewardType::Coins, coins});
    }
    if (auto zombies = show.As<LevelZombies>()) CountZombies(*zombies, isWon);
}

void SideShows::PayOwedCoins() {
    const int owed = CustomPlayerPrefs::GetCount(OWED_COINS);
    if (owed == 0) return;
    CustomPlayerPrefs::SetInt(OWED_COINS, 0);
    StatisticsManager::Instance()->AddCoins(owed);
}

void SideShows::StoreHighScore(GameType type, int score) {
    Ref<StatisticsManager> profile = StatisticsManager::Instance();
    profile->IsRecordBroken = true;
    if (type == GameType::AppleShoot) profile->SetHighScoreFruitsSmashed(score);
    if (type == GameType::BirdsHunt) profile->SetHighScoreBirdsKilled(score);
    if (type == GameType::Zombies) profile->SetHighScoreZombies(score);
}

void SideShows::CountZombies(const LevelZombies& show, bool isWon) {
    Ref<StatisticsManager> profile = StatisticsManager::Instance();
    profile->SetMatchesCountZombie(profile->MatchesCountZombie() + 1);
    if (isWon) profile->SetWinsCountZombie(profile->WinsCountZombie() + 1);
    AnalyticsParameters parameters = profile->LiveOpsExtendedDictionary();
    if (isWon) {
        parameters.Remove("minutes_in_game");
        parameters["total_time"] = ToText(show.SessionTimer() / 60);
    } else {
        parameters["wave_of_zombie"] = ToText(show.WaveIndex() + 1);
    }
    StatisticsManager::SendFirebaseGdAnalytics(isWon ? "liveops_finish" : "liveops_lose", parameters);
}

void SideShows::ShowNextScreen(bool isWon) {
    Ref<LevelForPoints> show = CurrentShow();
    if (!show) return;
    // Start the next match only during the transition. GameManager handles this event after SideShows, and
    // disables pausing: a match that had already started couldn't be paused.
    if (show->IsReplayRequested)
        return ScreenManager::Instance()->ChangeDuringTransition([] {
            GameManager::Instance()->StopGame();
            GameManager::Instance()->StartGame();
        });
    auto goOn = [hasResultScreen = HasResultScreen(*show, isWon)] {
        GameManager::Instance()->StopGame();
        if (!hasResultScreen) return GameManager::Instance()->ShowMenu();
        ScreenManager::Instance()->ShowScreen(GUIScreenType::LiveOpsResult, {}, false, true);
    };
    ScreenManager::Instance()->HideCurrentScreen(true, goOn, true);
}
