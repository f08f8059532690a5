// Handles the results of shows, the modes played for points: totals, high scores, the reward, and the next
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
        Pay();  // for a show that was cut off when the game ended
        Hear(Level::OnScored, &SideShows::CountPoints);
        Hear(Level::OnCoinsFound, [](int coins) { StatisticsManager::Instance()->AddCoins(coins); });
        Hear(Level::OnDecided, &SideShows::Decide);
        Hear(GameManager::OnMatchLeft, &SideShows::Pay);
        Hear(Level::OnStageLevelEnd, &SideShows::Leave);
    }

private:
    static void CountPoints(int points);
    static void KeepHighScore(GameType type, int score);
    static void CountZombies(const LevelZombies& show, bool isWon);
    static void Decide(bool isWon);
    static void Pay();
    static void Leave(bool isWon);
};
REGISTER(SideShows)

static constexpr const char* OWED_COINS = "owed_show_coins";  // not paid yet, of the current or last show

static Ref<LevelForPoints> Show() {
    return LevelsManager::Instance()->CurrentLevel().As<LevelForPoints>();
}

// True if the result screen follows. It doesn't if the zombies have won: the offer of a revival has already
// made that clear.
static bool HasBill(const LevelForPoints& show, bool isWon) {
    return isWon || show.GameType() != GameType::Zombies;
}

void SideShows::CountPoints(int points) {
    Ref<StatisticsManager> profile = StatisticsManager::Instance();
    Ref<MicroachievementsManager> awards = MicroachievementsManager::Instance();
    const GameType type = LevelsManager::Instance()->LastGameType();
    // Store everything now, so that it counts even if the player leaves the show.
    if (type == GameType::AppleShoot) {
        profile->SetFruitsSmashed(profile->FruitsSmashed() + points);
        awards->CheckLevelAchievementReaching(MicroachievementType::Fruitslayer, profile->FruitsSmashed());
    }
    if (type == GameType::BirdsHunt) {
        profile->SetBirdsKilled(profile->BirdsKilled() + points);
        awards->CheckLevelAchievementReaching(MicroachievementType::GreatHunt, profile->BirdsKilled());
    }
    const Ref<LevelForPoints> show = Show();
    if (!show) return;
    if (show->IsNewRecord()) KeepHighScore(type, show->Score());
    CustomPlayerPrefs::SetInt(OWED_COINS, RewardsManager::Worth(show->Prize()));
}

void SideShows::Decide(bool isWon) {
    Ref<LevelForPoints> show = Show();
    if (!show) return;
    if (!HasBill(*show, isWon)) {
        Pay();
    } else if (const int coins = CustomPlayerPrefs::GetCount(OWED_COINS); coins > 0) {
        CustomPlayerPrefs::SetInt(OWED_COINS, 0);
        RewardsManager::Instance()->SetStageReward(StageRewardItem{RewardType::Coins, coins});
    }
    if (auto zombies = show.As<LevelZombies>()) CountZombies(*zombies, isWon);
}

void SideShows::Pay() {
    const int owed = CustomPlayerPrefs::GetCount(OWED_COINS);
    if (owed == 0) return;
    CustomPlayerPrefs::SetInt(OWED_COINS, 0);
    StatisticsManager::Instance()->AddCoins(owed);
}

void SideShows::KeepHighScore(GameType type, int score) {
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

void SideShows::Leave(bool isWon) {
    Ref<LevelForPoints> show = Show();
    if (!show) return;
    if (show->IsEncoreWanted) {
        GameManager::Instance()->StopGame();
        return GameManager::Instance()->StartGame();
    }
    auto goOn = [hasBill = HasBill(*show, isWon)] {
        GameManager::Instance()->StopGame();
        if (!hasBill) return GameManager::Instance()->ShowMenu();
        ScreenManager::Instance()->ShowScreen(GUIScreenType::LiveOpsResult, {}, false, true);
    };
    ScreenManager::Instance()->HideCurrentScreen(true, goOn, true);
}
