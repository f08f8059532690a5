#pragma once
// Small achievements, for what happens within one duel and for what adds up by itself. Reaching one remembers
// how often and at which value, and queues it. It is shown and paid when nobody is disturbed, also after a
// new start.

#include <deque>

#include "framework/storage/Stored.h"
#include "game/characters/CharacterNameType.h"
#include "meta/AchievementsManager.h"
#include "utils/SingletonSceneBehaviour.h"

class CharacterBase;
struct CollisionInfo;

// The names are part of stored keys.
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

    std::string name, description;  // texts or their keys; the latter may hold "{targetValue}" and "{times}"
    std::string image;              // a piece
    MicroachievementType type = MicroachievementType::None;
    int coinsAward = 0, gemsAward = 0, priority = 0;
    bool isRepeating = false;  // can be had again
    bool isCollapsed = false;  // several at once are shown as one, which pays for each
    int minCollapsedReachedCountLimitation = 0, maxCollapsedReachedCountLimitation = 0;
    int currentValue = 0;
    std::vector<int> targetValues;                          // rising
    std::string localisationName, localisationDescription;  // keys of texts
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

    int AchievementLevel() const;  // of the last target that is reached, from 0
    std::string CurrentSpriteName() const;
    int CoinsAward() const;
    std::string AwardString() const { return ACHIEVEMENT_AWARD_PREFIX + ToText(CoinsAward()); }
    std::string Name(int level = 0) const;  // "Sniper II"; 0: the current one
    std::string LocalisationName(int level = 0) const;
    std::string LeveledName(int level) const;  // here levels are counted from 0
    std::string LeveledDescription(int level) const;

    AchievementViewData ViewData() const;  // the next target, and how far he has come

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

    // Tells a value for a type. During a match it counts only while a player acts who plays alone here.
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
    struct Deeds {
        int heads = 0, legs = 0, quickHits = 0, tricks = 0;
        bool isHitDue = false, hasMissed = false, isHurt = false, isQuick = false;
        double turnBegan = 0;
    };
    void Report(MicroachievementType type, int value);  // nothing is no deed
    void Shoot();
    void Strike(CharacterBase* victim, const CollisionInfo& blow);
    void Decide(bool isWon);

    Routine ShowReached();
    void ClaimAll();
    void SaveQueue() const;
    void ReachAchievement(MicroachievementInfo info, std::vector<MicroachievementInfo>& list,
                          int reachedCount);

    std::vector<MicroachievementInfo> achievements;
    std::vector<MicroachievementInfo> reachedLevelAchievements;  // in this match
    Queue queueAhievements;
    Deeds deeds;
    bool goesOn = false;  // the next match is the same duel
};
