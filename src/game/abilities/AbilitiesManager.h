#pragma once
// The tricks of both sides: which ones were taken along, and the news that somebody uses one.

#include "game/match/GameType.h"
#include "utils/AssetLink.h"
#include "utils/SingletonSceneBehaviour.h"

class AbilitySettingsBase;

class AbilitiesManager : public SingletonSceneBehaviour<AbilitiesManager> {
public:
    static constexpr int maxEnemyAbilities = 4;
    FIELDS(AbilitiesManager, SingletonSceneBehaviour<AbilitiesManager>, abilitySettings, rerollPrice,
           maxSelectedAbilitiesAmount)
    static Event<AbilityType> OnPlayerAbilityActivated, OnEnemyAbilityActivated;

    void SetAvailableAbilitiesAmount(int amount) { maxSelectedAbilitiesAmount = amount; }
    void SetAvailableAbilitiesAmount(CharacterAccessType access);  // one more for who paid
    int MaxSelectedAbilitiesAmount() const { return maxSelectedAbilitiesAmount; }
    void SetInitialPlayerAbilities(const std::vector<AbilityType>& abilities);
    const std::vector<AbilityType>& AvailablePlayerAbilities() const { return availablePlayerAbilities; }
    void LoadPlayerAbilities();
    void SavePlayerAbilities();

    // The opponent uses them in this order, one in a turn.
    void SetEnemyAbilities(const Dictionary<AbilityType, int>& abilities);
    bool EnemyHasAbilities() const { return !enemyAbilities.IsEmpty(); }

    Ref<AbilitySettingsBase> GetAbilitySettings(AbilityType type) const;  // none for None
    int GetAbilityLevelForTeam(AbilityType type) const;                   // of the team whose turn it is

    int RerollPrice() const { return rerollPrice; }

private:
    std::vector<Ref<AbilitySettingsBase>> abilitySettings;
    int rerollPrice = 0, maxSelectedAbilitiesAmount = 3;
    std::vector<AbilityType> availablePlayerAbilities;
    Dictionary<AbilityType, int> enemyAbilities, abilityActivatingCounts;
};
