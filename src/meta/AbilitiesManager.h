#pragma once
// The abilities of both sides: which ones the player owns and has taken along, what using and improving them
// costs, and the news that somebody uses one.

#include "game/characters/CharacterAccessType.h"
#include "utils/SingletonSceneBehaviour.h"

class AbilitySettingsBase;
enum class AbilityType : int;

class AbilitiesManager : public SingletonSceneBehaviour<AbilitiesManager> {
public:
    static constexpr int maxEnemyAbilities = 4;
    FIELDS(AbilitiesManager, SingletonSceneBehaviour<AbilitiesManager>, abilitySettings, rerollPrice,
           maxSelectedAbilitiesAmount)
    static Event<> OnAbilitiesReroll;
    static Event<AbilityType> OnAbilityUpgrade, OnPlayerAbilityActivated, OnEnemyAbilityActivated;

    const std::vector<Ref<AbilitySettingsBase>>& AbilitySettings() const { return abilitySettings; }
    std::vector<Ref<AbilitySettingsBase>> UpgradableAbilities() const;
    Ref<AbilitySettingsBase> GetAbilitySettings(AbilityType type) const;  // none for None

    // --- Before a stage: what the player takes along, in as many slots as he has.
    void SetAvailableAbilitiesAmount(int amount) { maxSelectedAbilitiesAmount = amount; }
    void SetAvailableAbilitiesAmount(CharacterAccessType access);  // one more for who paid
    int MaxSelectedAbilitiesAmount() const { return maxSelectedAbilitiesAmount; }
    // The stage's own first, then any that the player owns.
    void SetInitialPlayerAbilities(const std::vector<AbilityType>& abilities);
    const std::vector<AbilityType>& AvailablePlayerAbilities() const { return availablePlayerAbilities; }
    void UpdateAbilities(const std::vector<AbilityType>& abilities) { availablePlayerAbilities = abilities; }
    void ResetAbilities() { availablePlayerAbilities.clear(); }
    void LoadPlayerAbilities();  // of the stage that goes on; as they are when nothing was stored
    void SavePlayerAbilities();

    bool HasEnoughMoneyToReroll() const;
    int InGameReRollPrice() const { return rerollPrice; }  // below 0: never
    void RerollAbilities(const std::vector<AbilityType>& abilities);

    // --- The opponent uses his in this order, one in a turn.
    void SetEnemyAbilities(const Dictionary<AbilityType, int>& abilities);
    void ResetEnemyAbilities() { SetEnemyAbilities({}); }
    std::vector<AbilityType> SelectedEnemyAbilities() const;
    bool EnemyHasAbilities() const { return !enemyAbilities.IsEmpty(); }

    // --- What the player owns. New ones are won, but not yet unlocked on their page.
    bool IsAbilityUnlocked(AbilityType type) const;
    std::vector<AbilityType> LockedPlayerAbilities() const;
    void UnlockAbility(AbilityType type);
    void SetAbilityIsNewStatus(AbilityType type, bool isNew);
    std::vector<AbilityType> GetNewAbilities() const;
    bool IsHasNewAbility() const { return !GetNewAbilities().empty(); }

    // --- Levels and upgrades. For some the price is a number of videos in all.
    int GetAbilityLevel(AbilityType type) const;
    int GetAbilityMaxLevel(AbilityType type) const;
    int GetAbilityLevelForTeam(AbilityType type) const;  // of the team whose turn it is
    bool HasAvailableUpgrade(AbilityType type) const;
    int UpgradePrice(AbilityType type) const;  // 0 when there is none
    bool HasEnoughMoneyToUpgrade(AbilityType type) const;
    bool HasWatchedEnoughAdsToUpgrade(AbilityType type) const;
    std::string RewardedViewsUpgradePrice(AbilityType type) const;  // "1/3"
    void AddViewForRewardedAbility(AbilityType type);
    bool TryUpgradeAbility(AbilityType type);

    // --- In the match.
    int AbilityActivatePrice(AbilityType type) const;  // 0 is free, above 0 costs a video, -1: used up
    void ActivatePlayerAbility(AbilityType type);
    void ActivateEnemyAbility();  // the next one, if he has any left
    const Dictionary<AbilityType, int>& AbilityActivatingCounts() const { return abilityActivatingCounts; }
    bool IsAbilityActivatedThisTurn = false;

    void OnEnable() override;

private:
    AbilityType GetRandomAbility() const;  // owned and not taken yet; None when there is none
    void Upgrade(AbilityType type);
    void Level_OnPlayerShoot() { IsAbilityActivatedThisTurn = false; }
    void Level_OnStageLevelStart();

    std::vector<Ref<AbilitySettingsBase>> abilitySettings;
    int rerollPrice = 0, maxSelectedAbilitiesAmount = 3;
    std::vector<AbilityType> availablePlayerAbilities;  // slot by slot; None is an empty one
    Dictionary<AbilityType, int> enemyAbilities, abilityActivatingCounts;
    bool isEnemysTurn = false;
    int currentEnemyAbilityNumber = 0;  // how many the opponent has used in this duel
    RoutineHandle payingForReroll;
};
