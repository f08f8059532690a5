#pragma once
// Counts the player's progress towards each achievement and pays the rewards. Each level of an achievement is
// rewarded once, when its total is reached; an achievement without levels is rewarded every time. Report
// progress with RegisterEvent. Damage and finishing scenes only count if they hit the player's opponents, in
// game modes whose blueprint sets "areAwardsEarned".

#include "engine/scene/Resources.h"
#include "game/characters/AchievementType.h"
#include "utils/SingletonSceneBehaviour.h"

struct AchievementLevel {
    int Value = 0;      // the total that is needed
    std::string Image;  // name of an image in assets/ui/pieces
    int Coins = 0;
    RECORD(AchievementLevel, Value, Image, Coins)
};

// An achievement, from assets/settings/achievements/. Levels are counted from 0; -1 means that all are
// reached.
class AchievementConfig : public SettingsAsset {
public:
    FIELDS(AchievementConfig, SettingsAsset, name, description, achievementType, hasLevels, image, coins,
           levels)
    ::AchievementType AchievementType() const { return achievementType; }
    bool HasLevels() const { return hasLevels; }
    std::string GetName(int level) const;         // "Curtain Call II"
    std::string GetDescription(int level) const;  // "Deal 500 damage"
    std::string GetSprite(int level) const;
    int GetCoins(int level) const;
    int GetTargetValue(int level) const;
    int CalculateLevel(int total) const;  // returns the next level to reach
    bool TryGetAchievement(int total, int level) const;
    bool IsLastLevel(int level) const { return level + 1 == int(levels.size()); }

private:
    const AchievementLevel* At(int level) const;

    std::string name, description;  // localisation keys
    ::AchievementType achievementType = ::AchievementType::None;
    bool hasLevels = true;
    std::string image;  // used only if hasLevels is false
    int coins = 0;      // if hasLevels is false: paid each time
    std::vector<AchievementLevel> levels;
};

struct AchievementRewardViewData {
    std::string Name, Image;
    int Coins = 0;
    std::string Description;  // what the player did
    RECORD(AchievementRewardViewData, Name, Image, Coins, Description)
};
struct AchievementViewData {
    std::string Name, Description, Image;
    bool HasLevels = false;
    int TargetValue = 0, Value = 0;  // TargetValue is 0 if all levels are reached
    int Coins = 0;                   // reward for the next level
};

// Returns a description such as "Hit heads 3 times in one duel". The key's text may contain "{targetValue}"
// and "{times}".
std::string DescribeAward(const std::string& textKey, int target);

// The popup that announces achievements.
class IAchievementRewardView {
public:
    virtual ~IAchievementRewardView() = default;
    virtual void Init(const AchievementRewardViewData& data) = 0;
    // Announces all of them in a single popup: the first one, and how many more there are.
    static void Show(const std::vector<AchievementRewardViewData>& won);
};

// The stored progress of an achievement.
struct GameEventData {
    ::AchievementType AchievementType = ::AchievementType::None;
    int Value = 0;
    RECORD(GameEventData, AchievementType, Value)
};
struct GameEventsData {
    std::vector<GameEventData> Data;
    RECORD(GameEventsData, Data)
};

class AchievementsManager : public SingletonSceneBehaviour<AchievementsManager> {
public:
    static constexpr float REWARD_CLAIM_DELAY = 1;  // seconds
    FIELDS(AchievementsManager, SingletonSceneBehaviour<AchievementsManager>, achievementConfigs)
    static Event<AchievementType, int> OnEventRegistered;

    void RegisterEvent(AchievementType type, int value);  // one call reaches at most one level
    std::vector<AchievementViewData> GetAchievementsViewData() const;

    void OnWake() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    Ref<AchievementConfig> ConfigOf(AchievementType type) const;
    void Claim(const AchievementConfig& config, int level);
    Routine AnnounceAchievements();
    void PayOwedCoins();
    void Store() const;

    std::vector<Ref<AchievementConfig>> achievementConfigs;
    Dictionary<AchievementType, int> valuesMap, levelsMap;
    std::vector<AchievementRewardViewData> won;  // not announced yet
};
