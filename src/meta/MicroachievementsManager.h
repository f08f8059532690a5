#pragma once
// Small achievements, for feats within one duel and for totals over many matches. A reached achievement is
// queued, then announced and paid when it doesn't disturb the player. The queue is stored, so this can also
// happen after a restart.

#include <deque>

#include "framework/storage/Stored.h"
#include "game/characters/CharacterNameType.h"
#include "meta/AchievementsManager.h"
#include "utils/SingletonSceneBehaviour.h"

class CharacterBase;
struct CollisionInfo;

// The names are part of stored keys: don't rename them.
ENUM(MicroachievementType, None = 0, Win = 1, Sniper = 2, Hunter = 3, Competitor = 4, Headshot = 5,
     Bullseye = 6, Fatality = 7, FirstWin = 8, ShotSpee = 9, TrickShot = 10, SkillShot = 11,
     ArrowToTheKnee = 12, ImAPro = 13, Domination = 14, TryHard = 15, Fruitslayer = 16, GreatHunt = 17,
     Unite = 18, ComeBack = 19, SeaRage = 20, KingsAndGods = 21, HeroesAndVillains = 22, Music = 23,
     Sport = 24, Brutal = 25, GirlsPower = 26, GreatestWarriors = 27, AppleHitPerfect = 28,
     AppleHitUsual = 29, TournamentWinEasy = 30, TournamentWinMedium = 31, TournamentWinHard = 32,
     Brutality = 33, Upgrade = 34, DamageDealer = 35, Winstreak = 36, SecondLife = 37)

struct MicroachievementInfo {
    static constexpr const char *ACHIEVEMENT_KEY = "achievemnt_", *VALUE_KEY = "_value", *COUNT_KEY = "_key",
                                *LAST_REWARDS_COUNT_KEY = "_last_rewards_count",
                                *ACHIEVEMENT_AWARD_PREFIX = "+";

    std::string name, description;  // texts; the description may contain "{targetValue}" and "{times}"
    std::string image;              // name of an image in assets/ui/pieces
    MicroachievementType type = MicroachievementType::None;
    int coinsAward = 0, gemsAward = 0, priority = 0;
    bool isRepeating = false;  // can be reached more than once
    bool isCollapsed = false;  // several in the queue are announced as one, with the sum of their rewards
    int minCollapsedReachedCountLimitation = 0, maxCollapsedReachedCountLimitation = 0;
    int currentValue = 0;
    std::vector<int> targetValues;                          // in ascending order
    std::string localisationName, localisationDescription;  // localisation keys
    std::vector<std::string> iconSpriteName;                // one for each level
    bool isEveryTimeAchieved = false;
    std::string achievementPostfix;
    bool isRestoredAchievement = false, disableRewardClaim = false;
    RECORD(MicroachievementInfo, name, description, image, type, coinsAward, gemsAward, priority, isRepeating,
           isCollapsed, minCollapsedReachedCountLimitation, maxCollapsedReachedCountLimitation, currentValue,
           targetValues, localisationName, localisationDescription, iconSpriteName, isEveryTimeAchieved,
           achievementPostfix, isRestoredAchievement, disableRewardClaim)

    STORED(Int, int, ReachedCount, Key(COUNT_KEY), 0)
    STORED(Int, int, ReachedValue, Key(VALUE_KEY), 0)
    STORED(Int, int, LastRewardsCount, Key(LAST_REWARDS_COUNT_KEY), 0)
    bool IsSavedAchievement() const { return ReachedCount() > 0; }

    int AchievementLevel() const;  // index of the highest target that currentValue reaches, or 0
    std::string CurrentSpriteName() const;
    int CoinsAward() const;
    std::string AwardString() const { return ACHIEVEMENT_AWARD_PREFIX + ToText(CoinsAward()); }
    std::string Name(int level = 0) const;  // "Sniper II"; levels start at 1, and 0 is the current one
    std::string LocalisationName(int level = 0) const;
    std::string LeveledName(int level) const;  // levels start at 0 here
    std::string LeveledDescription(int level) const;

    AchievementViewData ViewData() const;  // the next target, and the progress towards it

    void SaveAchievement(int reachedCount);
    void ClaimReward();

private:
    std::string Key(const char* suffix) const { return ACHIEVEMENT_KEY + ToText(type) + suffix; }
    std::string WithLevel(const std::string& text, int level) const;
};

class MicroachievementsManager : public SingletonSceneBehaviour<MicroachievementsManager> {
public:
    FIELDS(MicroachievementsManager, SingletonSceneBehaviour<MicroachievementsManager>, achievements)
    using Queue = std::deque<MicroachievementInfo>;
    static inline Event<const Queue&> OnReachedAchievement;

    // Reports a value for an achievement. During a match it counts only on the player's own turn or once the
    // match is decided, and never in a match for two players.
    void CheckLevelAchievementReaching(MicroachievementType type, int value,
                                       CharacterNameType restoredCharacter = CharacterNameType::None);
    void ReachLevelAchievement(const MicroachievementInfo& info, int reachedCount) {
        ReachAchievement(info, reachedLevelAchievements, reachedCount);
    }
    void ResetReachedLevelAchievements() { reachedLevelAchievements.clear(); }

    const std::vector<MicroachievementInfo>& Achievements() const { return achievements; }
    std::vector<AchievementViewData> GetAchievementsViewData() const;
    const Queue& QueueAhievements() const { return queueAhievements; }
    int CoinsFromAchievementsQueue() const;

    void OnWake() override;
    void OnEnable() override;

private:
    // What the player has done in the running duel.
    struct DuelStats {
        int headHits = 0, legHits = 0, quickHits = 0, abilitiesUsed = 0;
        bool isThrowPending = false, hasMissed = false, isHurt = false, isThrowQuick = false;
        double turnBegan = 0;
    };
    void Report(MicroachievementType type, int value);  // ignores 0 and less
    void Shoot();
    void HandleHit(CharacterBase* victim, const CollisionInfo& hit);
    void HandleResult(bool isWon);

    Routine ShowReached();
    void ClaimAll();
    void SaveQueue() const;
    void ReachAchievement(MicroachievementInfo info, std::vector<MicroachievementInfo>& list,
                          int reachedCount);

    std::vector<MicroachievementInfo> achievements;
    std::vector<MicroachievementInfo> reachedLevelAchievements;  // in this duel
    Queue queueAhievements;
    DuelStats duelStats;
    bool continuesDuel = false;  // true after a resurrection: the next match continues the same duel
};
