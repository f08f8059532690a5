#pragma once
// The abilities of both teams: which ones the player owns and has selected, what it costs to use and upgrade
// them, and events when one is used.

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
    Ref<AbilitySettingsBase> GetAbilitySettings(AbilityType type) const;  // null for None

    // --- The abilities that the player takes into a stage, at most MaxSelectedAbilitiesAmount().
    void SetAvailableAbilitiesAmount(int amount) { maxSelectedAbilitiesAmount = amount; }
    void SetAvailableAbilitiesAmount(CharacterAccessType access);  // one more if the fighter cost coins
    int MaxSelectedAbilitiesAmount() const { return maxSelectedAbilitiesAmount; }
    // Selects these abilities, then fills free slots with random ones that the player owns. Of those, the
    // ones that may have no effect at the beginning of a duel come last.
    void SetInitialPlayerAbilities(const std::vector<AbilityType>& abilities);
    const std::vector<AbilityType>& AvailablePlayerAbilities() const { return availablePlayerAbilities; }
    void UpdateAbilities(const std::vector<AbilityType>& abilities) { availablePlayerAbilities = abilities; }
    void ResetAbilities() { availablePlayerAbilities.clear(); }
    void LoadPlayerAbilities();  // restores the abilities of an interrupted stage, if any are stored
    void SavePlayerAbilities();

    bool HasEnoughMoneyToReroll() const;
    int InGameReRollPrice() const { return rerollPrice; }  // coins; negative: rerolling is off
    void RerollAbilities(const std::vector<AbilityType>& abilities);

    // --- The opponent's abilities. He uses them in this order, one per turn.
    void SetEnemyAbilities(const Dictionary<AbilityType, int>& abilities);
    void ResetEnemyAbilities() { SetEnemyAbilities({}); }
    std::vector<AbilityType> SelectedEnemyAbilities() const;
    bool EnemyHasAbilities() const { return !enemyAbilities.IsEmpty(); }

    // --- The abilities that the player owns. An ability is "new" if it was won, but the upgrade screen
    // hasn't unlocked it yet.
    bool IsAbilityUnlocked(AbilityType type) const;
    std::vector<AbilityType> LockedPlayerAbilities() const;
    void UnlockAbility(AbilityType type);
    void SetAbilityIsNewStatus(AbilityType type, bool isNew);
    std::vector<AbilityType> GetNewAbilities() const;
    bool IsHasNewAbility() const { return !GetNewAbilities().empty(); }

    // --- Levels and upgrades. Some abilities cost rewarded ads instead of coins: then the price is how many
    // ads to watch in total.
    int GetAbilityLevel(AbilityType type) const;
    int GetAbilityMaxLevel(AbilityType type) const;
    int GetAbilityLevelForTeam(AbilityType type) const;  // of the team whose turn it is
    bool HasAvailableUpgrade(AbilityType type) const;
    int UpgradePrice(AbilityType type) const;  // 0 at the highest level
    bool HasEnoughMoneyToUpgrade(AbilityType type) const;
    bool HasWatchedEnoughAdsToUpgrade(AbilityType type) const;
    std::string RewardedViewsUpgradePrice(AbilityType type) const;  // "1/3": videos watched, and needed
    void AddViewForRewardedAbility(AbilityType type);
    bool TryUpgradeAbility(AbilityType type);

    // --- In the match.
    int AbilityActivatePrice(AbilityType type) const;  // 0 is free, above 0 costs a video, -1: used up
    void ActivatePlayerAbility(AbilityType type);
    void ActivateEnemyAbility();  // uses the opponent's next one, if any is left
    const Dictionary<AbilityType, int>& AbilityActivatingCounts() const { return abilityActivatingCounts; }
    bool IsAbilityActivatedThisTurn = false;

    void OnEnable() override;

private:
    AbilityType GetRandomAbility() const;  // one that is owned but not selected yet, or None
    void Upgrade(AbilityType type);
    void Level_OnPlayerShoot() { IsAbilityActivatedThisTurn = false; }
    void Level_OnStageLevelStart();

    std::vector<Ref<AbilitySettingsBase>> abilitySettings;
    int rerollPrice = 0, maxSelectedAbilitiesAmount = 3;
    std::vector<AbilityType> availablePlayerAbilities;  // selected for this stage, slot by slot
    Dictionary<AbilityType, int> enemyAbilities, abilityActivatingCounts;
    bool isEnemysTurn = false;
    int currentEnemyAbilityNumber = 0;  // index of the ability that the opponent uses next
    RoutineHandle payingForReroll;
};
