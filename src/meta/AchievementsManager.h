#pragma once
// Counts how far the player has come with each achievement, and pays him. An achievement has levels; each
// pays once, when its total is reached. Whoever sees a deed tells it with RegisterEvent. In a match only the
// player's own deeds count, and only in kinds of match whose blueprint says "areAwardsEarned".

#include "engine/scene/Resources.h"
#include "game/characters/AchievementType.h"
#include "utils/SingletonSceneBehaviour.h"

struct AchievementLevel {
    int Value = 0;      // the total that is needed
    std::string Image;  // a piece
    int Coins = 0;
    RECORD(AchievementLevel, Value, Image, Coins)
};

// assets/settings/achievements/. Levels are counted from 0; -1 means that all are reached.
class AchievementConfig : public SettingsAsset {
public:
    FIELDS(AchievementConfig, SettingsAsset, name, description, achievementType, hasLevels, image, coins,
           levels)
    ::AchievementType AchievementType() const { return achievementType; }
    bool HasLevels() const { return hasLevels; }
    std::string GetName(int level) const;         // "Curtain Call II"
    std::string GetDescription(int level) const;  // "Finish in style 15 times"
    std::string GetSprite(int level) const;
    int GetCoins(int level) const;
    int GetTargetValue(int level) const;
    int CalculateLevel(int total) const;  // the next one to reach
    bool TryGetAchievement(int total, int level) const;
    bool IsLastLevel(int level) const { return level + 1 == int(levels.size()); }

private:
    const AchievementLevel* At(int level) const;

    std::string name, description;  // keys of texts
    ::AchievementType achievementType = ::AchievementType::None;
    bool hasLevels = true;
    std::string image;  // without levels
    int coins = 0;      // without levels, each time
    std::vector<AchievementLevel> levels;
};

struct AchievementRewardViewData {
    std::string Name, Image;
    int Coins = 0;
    RECORD(AchievementRewardViewData, Name, Image, Coins)
};
struct AchievementViewData {
    std::string Name, Description, Image;
    bool HasLevels = false;
    int TargetValue = 0, Value = 0;  // 0 of how many: all is reached
    int Coins = 0;                   // that the next level pays
};

// "Finish in style 15 times", out of a text's key.
std::string DescribeAward(const std::string& textKey, int target);

// What shows that an achievement was reached.
class IAchievementRewardView {
public:
    virtual ~IAchievementRewardView() = default;
    virtual void Init(const AchievementRewardViewData& data) = 0;
    // One sign for all of them: "Hat-trick +2". Nobody wants to read for a minute.
    static void Show(const std::vector<AchievementRewardViewData>& won);
};

// What the player's data keep.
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

    void RegisterEvent(AchievementType type, int value);  // pays one level at most
    std::vector<AchievementViewData> GetAchievementsViewData() const;

    void OnWake() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    Ref<AchievementConfig> ConfigOf(AchievementType type) const;
    void Claim(const AchievementConfig& config, int level);
    Routine TellWon();
    void PayWhatIsOwed();
    void Store() const;

    std::vector<Ref<AchievementConfig>> achievementConfigs;
    Dictionary<AchievementType, int> valuesMap, levelsMap;
    std::vector<AchievementRewardViewData> won;  // and not told yet
};
