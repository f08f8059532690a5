#pragma once
// The player's profile: all values that are kept between sessions. Don't rename their keys, as other builds
// of the game read them, too. Also keeps the score of the running match and the play time, and sends events
// to analytics.

#include "framework/storage/Stored.h"
#include "meta/WorldsData.h"
#include "services/analytics/EventLog.h"
#include "utils/SingletonSceneBehaviour.h"

class HttpCall;
enum class AbilityType : int;
enum class CharacterAccessType : int;
enum class CharacterNameType : int;
enum class DeviceLanguage : int;
enum class GameType : int;
struct HttpResponse;
struct InGameAbTestDataKestrev;

ENUM(TimeState, None = 0, Normal = 1, Cheated = 2, Undefined = 3)

// For prices and rewards in content.
ENUM(CurrencyType, None = 0, Coins = 1, Gems = 2)
struct CurrencyTypeValuePair {
    CurrencyType type = CurrencyType::None;
    int value = 0;
    RECORD(CurrencyTypeValuePair, type, value)
};

class StatisticsManager : public SingletonSceneBehaviour<StatisticsManager> {
public:
    FIELDS(StatisticsManager, SingletonSceneBehaviour<StatisticsManager>, startCoinsAmount,
           minMatchesToShowJollivenAnnouncer, matchesCountStepToShowJollivenAnnouncer)

    static Event<int> OnCoinsChanged, OnGemsChanged, OnScoreChanged, OnMatchesCountChanged;

    // --- Money. Coins that are added are rounded down to a multiple of 5. Spending doesn't check the
    // balance: the caller does.
    int Coins() const { return std::max(0, CustomPlayerPrefs::GetInt("Coins", startCoinsAmount)); }
    void SetCoins(int value);
    void AddCoins(int value, bool isNotSavingMoney = false);
    void DecreaseCoins(int value, const std::string& contentClass, const std::string& contentType);
    int Gems() const { return std::max(0, CustomPlayerPrefs::GetInt("Gems")); }
    void SetGems(int value);
    void AddGems(int value);
    STORED(Int, int, CoinsIncome, "coins_income", 0)
    STORED(Int, int, CoinsSpend, "coins_spend", 0)
    STORED(Int, int, SpentCoins, "spent_coins", 0)
    STORED(Int, int, SpentGems, "spent_gems", 0)

    // --- Campaign.
    STORED(Int, int, WorldIndex, "world_index", 0)
    STORED(Int, int, StageProgress, "stage_progress", 0)
    STORED(Int, int, LastPlayedLevel, "last_played_level", 0)
    STORED(Int, int, LastPlayedStage, "last_played_stage", 0)
    STORED(Int, int, LastPlayedWorld, "last_played_world", 0)
    STORED(Int, int, LastSelectedCharacterAccessType, "last_selected_character_access_type", -1)
    // The fighters hired for the begun stage: at most one for an ad, and one for coins. They stay hired until
    // the stage is won, also while another fighter plays.
    Dictionary<CharacterAccessType, CharacterNameType> HiredFighters() const;
    void SetHiredFighters(const Dictionary<CharacterAccessType, CharacterNameType>& fighters);
    bool IsHired(CharacterNameType type) const;
    STORED(Int, int, FinishedWorld, "finished_world", 0)  // 0: none, or the menu has celebrated it
    STORED(Bool, bool, HasPaidForAbilities, "has_paid_for_abilities", false)  // for a reroll in this stage
    STORED(Bool, bool, HasUnusedReroll, "has_unused_reroll", false)  // the player watched an ad for a reroll
    STORED(Int, int, ArchersLeftAlive, "archers_left_alive", 0)
    STORED(Int, int, EnemyArchersLeftAlive, "enemy_archers_left_alive", 0)
    STORED(Count, int, ConsecutiveWins, "consecutive_wins", 0)
    // Adds missing worlds to the stored progress, and rebuilds it if it was lost. `stages`: how many each
    // world has.
    void RepairWorldProgress(const std::vector<int>& stages);
    int GetWorldProgress(int worldIndex);
    void SetWorldProgress(int worldIndex, int stageIndex);
    bool IsWorldOpen(int worldIndex);
    void OpenWorld(int worldIndex);
    void ResetWorldStagesProgress();
    // Puts the stage begun in the last played world aside, with the fighter and the abilities that the player
    // has paid for, and continues the one begun in this world.
    void EnterWorld(int worldIndex);
    ::StagesInfo StagesInfo() const { return CustomPlayerPrefs::GetObjectValue<::StagesInfo>("stages_info"); }
    void RegisterWin(int stageIndex);
    void ResetLevelsProgress();

    // --- Matches.
    int MatchesCount() const { return CustomPlayerPrefs::GetCount("matches_count"); }
    void SetMatchesCount(int value);
    int LevelNumber() const { return MatchesCount() + 1; }
    int WinsCount() const { return CustomPlayerPrefs::GetCount("wins_count"); }
    void SetWinsCount(int value);
    STORED(Count, int, LosesCount, "loses_count", 0)
    STORED(Bool, bool, HasTappedWeapon, "has_tapped_weapon", false)  // true once a tap has triggered a weapon
    STORED(Bool, bool, HasMadeFinishingThrow, "has_made_finishing_throw", false)  // true even if it missed
    STORED(Count, int, MatchesCountVSHuman, "matches_count_vs_human", 0)
    STORED(Count, int, MatchesCountMultiplayer, "matches_count_multiplayer", 0)
    STORED(Count, int, MatchesCountZombie, "match_count_zombie", 0)
    STORED(Count, int, WinsCountZombie, "win_count_zombie", 0)
    int CountMatchesInDay() const { return CustomPlayerPrefs::GetCount("count_matches_in_day"); }
    void SetCountMatchesInDay(int value);
    STORED(Int, int, BirdsKilled, "birds_killed", 0)
    STORED(Int, int, HighScoreBirdsKilled, "highscore_birds_killed", 0)
    STORED(Int, int, HighScoreZombies, "highscore_zombies", 0)
    STORED(Int, int, FruitsSmashed, "fruits_smashed", 0)
    STORED(Int, int, HighScoreFruitsSmashed, "highscore_fruits_smashed", 0)
    int HighScore(GameType type) const;
    int Score() const { return score; }  // of the running match
    void SetScore(int value);
    bool IsRecordBroken = false;
    void ResetStatistics() {
        SetScore(0);
        IsRecordBroken = false;
    }
    int LevelTime() const { return SecondsSince(StartLevelTime); }
    int StageTime() const { return SecondsSince(StartStageTime); }
    DateTime StartLevelTime, StartStageTime;

    // --- Cast and abilities.
    CharacterNameType LastCharacterNameType() const;
    void SetLastCharacterNameType(CharacterNameType value);
    CharacterNameType OwnFighter() const;  // chosen from the cast, and kept for the following stages; or None
    void SetOwnFighter(CharacterNameType value);
    bool IsPlayingOwnFighter() const { return OwnFighter() == LastCharacterNameType(); }
    STORED(Count, int, UnlockCharactersCount, "unlock_characters_count", 1)
    STORED_OBJECT(std::vector<int>, RoulettePlayedCharacters, "roulette_played_characters")
    void SetUnlockCharacter(CharacterNameType type);
    void UnlockAsNewcomer(CharacterNameType type);  // marks the character as new for the cast screen
    bool IsNewcomer(CharacterNameType type) const;
    void SetIsNewcomer(CharacterNameType type, bool isNew);
    void CountUnlockedCharacter();
    bool IsCharacterUnlocked(CharacterNameType type) const;
    int OwnedCharacterCount() const;  // characters owned; UnlockCharactersCount also counts repeated unlocks
    void SetUnlockAbility(AbilityType type);
    bool IsUnlockedAbility(AbilityType type) const;
    void SetAbilityProgress(AbilityType type, int value);
    int GetAbilityProgress(AbilityType type) const;
    bool IsHasNewAbility() const { return !GetNewAbilities().empty(); }
    void SetAbilityIsNewStatus(AbilityType type, bool isNew);
    std::vector<AbilityType> GetNewAbilities() const;
    int GetVideosCountForAbility(AbilityType type) const;
    void AddViewForRewardedAbility(AbilityType type);
    Dictionary<AbilityType, int> UsedPlayerAbilities() const;
    void SetUsedPlayerAbilities(const Dictionary<AbilityType, int>& counts);
    std::vector<AbilityType> SelectedPlayerAbilities() const;
    void SetSelectedPlayerAbilities(const std::vector<AbilityType>& abilities);
    int TotalUpgrades() const { return CustomPlayerPrefs::GetCount("total_ability_upgrades"); }
    void SetTotalUpgrades(int value);
    STORED(Int, int, UpgradeAbilityIndex, "last_queued_ability_index", 0)

    // --- Sessions, ads, settings.
    void BeginSession();
    int TotalSessionCount() const { return CustomPlayerPrefs::GetCount("TotalSeesionCount"); }
    void SetTotalSessionCount(int value);
    int OpenedChestsCount() const { return CustomPlayerPrefs::GetCount("opened_chets"); }
    void SetOpenedChestsCount(int value);
    STORED(Count, int, VideosWatched, "videos_watched", 0)
    STORED(Count, int, InterstitialsWatched, "interstitials_watched", 0)
    STORED(Count, int, RewardedVideosWatchedCount, "reward_count", 0)
    STORED(Count, int, InterstitialsShown, "all_interstitial_video_show", 0)
    STORED(Count, int, FreeChestsOpened, "free_chests_opened", 0)
    STORED(Bool, bool, NewAdsAdded, "new_ads_added", false)
    STORED(Bool, bool, IsSubscribedToInstagram, "is_subscribed_to_instagram", false)
    STORED(Bool, bool, IsSubscribedToTwitter, "is_subscribed_to_twitter", false)
    bool RewardWatcher() const { return RewardedVideosWatchedCount() > 0; }
    bool IsNewUser() const { return CustomPlayerPrefs::GetBool("is_new_user"); }
    void SetIsNewUser(bool value);  // only the first call has an effect
    std::optional<bool> IsTutorialEnabled() const;
    void SetIsTutorialEnabled(bool value) { CustomPlayerPrefs::SetBool("tutorial_enabled", value); }
    DeviceLanguage CurrentLanguage() const;
    void SetCurrentLanguage(DeviceLanguage value) { CustomPlayerPrefs::SetInt("language_type", int(value)); }
    int SkipNextInsterstitialAds = 0;
    void SkipNextInterstitials();  // called after a rewarded video
    static const InGameAbTestDataKestrev& InGameAbTestData();

    // --- Dates.
    TimeSpan GameTime() const;  // play time that isn't in the stored total yet
    TimeSpan TotalGameTime() const;
    DateTime FirstLaunchTime() const;
    STORED(DateTime, DateTime, LastWinDate, "last_win_date", TwoDaysAgo())
    STORED(DateTime, DateTime, LastFirstDailyWin, "last_first_daily_win_date", TwoDaysAgo())
    STORED(DateTime, DateTime, LastMatchesInDay, "last_matches_in_day", DateTime::Now())
    STORED(DateTime, DateTime, LastRealUtcDate, "last_real_utc_date", DateTime())
    STORED(DateTime, DateTime, LastSocialSubscribe, "last_social_subscribe_date", TwoDaysAgo())
    STORED(DateTime, DateTime, LastMisteryBox, "last_mistery_box", TwoDaysAgo())
    DateTime LastRoulettePlayedDay() const {
        return CustomPlayerPrefs::GetDateTime("last_roulette_played_day", DateTime::Now());
    }
    // Ignored if less than a day has passed since the stored date. Clears RoulettePlayedCharacters.
    void SetLastRoulettePlayedDay(DateTime value);
    // Time since a date. A date in the future, stored while the device's clock was ahead, counts as equally
    // far in the past, so that the player doesn't have to wait for it.
    static TimeSpan Since(DateTime date) {
        const DateTime now = DateTime::Now();
        return date < now ? now - date : date - now;
    }
    int DaysSinceFirstLaunch() const { return Since(FirstLaunchTime()).Days(); }
    int DaysSinceLastFirstWin() const { return Since(LastFirstDailyWin()).Days(); }
    int DaysSinceLastSocialSubscribe() const { return Since(LastSocialSubscribe()).Days(); }
    int SecondsSinceLastMisteryBox() const { return SecondsSince(LastMisteryBox()); }

    // --- The server's time, to detect a device clock that was set ahead.
    static constexpr int USER_TIME_IN_MINUTES_OFFSET = 5;  // how far the device's clock may be ahead
    using TimeCallback = std::function<void(TimeSpan, TimeState)>;
    static Event<> OnServerTimeUpdate;
    void TryCheckServerTime(TimeCallback callback = {});
    void SetCheatedTime(TimeSpan ahead);
    void SetCurrentTimeState(TimeState state);
    bool IsTimeWalid() const;
    bool WasServerTimeChecked = false;  // a server has answered since the game last gained or lost focus

    // --- Analytics. SendFirebaseGdAnalytics also sends the user properties again.
    static void SendFirebaseGdAnalytics(const std::string& event, const AnalyticsParameters& parameters = {},
                                        bool isNeedSetScreenName = true);
    static void SendAdjustGdAnalytics(const std::string& event, const AnalyticsParameters& parameters = {});
    static void SetUserProperty(const std::string& name, const std::string& value);
    static void ProcessUserProperties();
    static void SetAnalyticsScreenName();
    static std::string GetAnalyticsScreenName();   // the active popup or, without one, the screen: "pause"
    static std::string GetAnalyticsScreenClass();  // the screen: "game"
    static std::string GetPlacement() { return GetAnalyticsScreenName(); }
    AnalyticsParameters DictionaryWithMinutesInGame() const;
    AnalyticsParameters LiveOpsBaseDictionary() const { return DictionaryWithMinutesInGame(); }
    AnalyticsParameters LiveOpsExtendedDictionary() const;
    std::string AnalyticsMatchType() const;
    void TrySendDeviceSpecs();  // only the first call sends them

    void OnEnable() override;
    void OnAppPause(bool isPaused) override;
    void OnAppFocus(bool isFocused) override;
    void OnDestroy() override;

    // --- Not used by the game yet.
    void DecreaseGems(int value, const std::string& contentClass, const std::string& contentType);
    STORED(Float, float, TotalDamageApplied, "total_damage_applied", 0)
    STORED(String, std::string, LastCharacterID, "last_character", "")
    void SetLockCharacter(CharacterNameType type);
    void SetCharcterProgress(CharacterNameType type, int value);
    int GetCharacterProgress(CharacterNameType type) const;
    STORED(Count, int, RewardedVideosClickedCount, "all_rewarded_video_click", 0)
    STORED(Count, int, InterstitialsClicked, "all_interstitial_video_click", 0)
    STORED(Count, int, GiftsOpened, "gifts_opened", 0)
    STORED(Count, int, FreeGemsReceived, "free_gems_received", 0)
    STORED(Int, int, CurrentDayReturnsCount, "current_day_returns_count", 0)
    STORED(Int, int, DayForCurrentDayReturnsCount, "day_for_current_day_returns_count", 0)
    STORED(Bool, bool, WasSentAppsflyerID, "appsflyer_id_was_sended", false)
    STORED(Bool, bool, IsJollivenButtonClicked, "jolli_ven_button_clicked", false)
    STORED(Int, int, LastMatchShowedJollivenAnnouncer, "last_match_showed_jolli_ven_announcer", 0)
    bool IsNeedShowJollivenAnnouncer() const;  // true if it is time to advertise another game
    STORED(DateTime, DateTime, LastPromoFetcher, "last_promo_fetcher", TwoDaysAgo())
    STORED(DateTime, DateTime, LastOfferwallEnter, "last_offerwall_enter", TwoDaysAgo())
    STORED(DateTime, DateTime, LastOfferwallProposal, "last_offerwall_proposal", TwoDaysAgo())
    int DaysSinceLastPromoFetcher() const { return Since(LastPromoFetcher()).Days(); }
    int DaysSinceLastOfferwallEnter() const { return Since(LastOfferwallEnter()).Days(); }
    float DaysSinceLastOfferwallProposal() const { return float(Since(LastOfferwallProposal()).TotalDays()); }
    TimeSpan CheatedTime() const { return cheatedTime; }  // how far the device's clock is ahead
    TimeState CurrentTimeState() const { return currentTimeState; }
    DateTime CheckedDate() const;

private:
    static DateTime TwoDaysAgo() { return DateTime::Now() - TimeSpan::FromDays(2); }
    // Clamped, as the time since a date that was never set doesn't fit into an int.
    static int SecondsSince(DateTime date) { return int(std::clamp(Since(date).TotalSeconds(), -2e9, 2e9)); }
    void ReportSpending(const char* currency, int amount, const std::string& contentClass,
                        const std::string& contentType) const;
    void CountGameTime();
    void HandleServerTime(const HttpResponse& response);
    void SendMilestone(const std::string& prefix, int count, std::initializer_list<int> milestones);
    ::WorldsData& Worlds();
    void StoreWorlds();
    void CustomGUI_OnDebugGUI();

    int startCoinsAmount = 300;
    int minMatchesToShowJollivenAnnouncer = 8, matchesCountStepToShowJollivenAnnouncer = 5;
    int score = 0;
    double countedUntil = 0;  // real time until which play time is in the stored total
    std::shared_ptr<HttpCall> timeCheck;
    std::vector<TimeCallback> timeCallbacks;
    TimeSpan cheatedTime;
    TimeState currentTimeState = TimeState::None;
    std::optional<::WorldsData> worldsData;
};
