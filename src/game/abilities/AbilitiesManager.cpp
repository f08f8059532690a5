#include "game/abilities/AbilitiesManager.h"

#include "game/abilities/AbilitySettings.h"
#include "game/match/Level.h"
#include "game/match/LevelsManager.h"
#include "meta/StatisticsManager.h"

REGISTER(AbilitiesManager)

Event<AbilityType> AbilitiesManager::OnPlayerAbilityActivated, AbilitiesManager::OnEnemyAbilityActivated;

void AbilitiesManager::SetAvailableAbilitiesAmount(CharacterAccessType access) {
    maxSelectedAbilitiesAmount = access == CharacterAccessType::Paid ? 4 : 3;
}

void AbilitiesManager::SetInitialPlayerAbilities(const std::vector<AbilityType>& abilities) {
    abilityActivatingCounts.Clear();
    availablePlayerAbilities = abilities;
    if (int(abilities.size()) > maxSelectedAbilitiesAmount)
        availablePlayerAbilities.resize(std::size_t(maxSelectedAbilitiesAmount));
}

void AbilitiesManager::LoadPlayerAbilities() {
    Ref<StatisticsManager> profile = StatisticsManager::InstanceIfExist();
    availablePlayerAbilities = profile->SelectedPlayerAbilities();
    abilityActivatingCounts = profile->UsedPlayerAbilities();
}
void AbilitiesManager::SavePlayerAbilities() {
    Ref<StatisticsManager> profile = StatisticsManager::InstanceIfExist();
    profile->SetSelectedPlayerAbilities(availablePlayerAbilities);
    profile->SetUsedPlayerAbilities(abilityActivatingCounts);
}

void AbilitiesManager::SetEnemyAbilities(const Dictionary<AbilityType, int>& abilities) {
    enemyAbilities.Clear();
    for (const auto& [ability, level] : abilities)
        if (int(enemyAbilities.Size()) < maxEnemyAbilities) enemyAbilities[ability] = level;
}

Ref<AbilitySettingsBase> AbilitiesManager::GetAbilitySettings(AbilityType type) const {
    for (const Ref<AbilitySettingsBase>& one : abilitySettings)
        if (one && one->AbilityType == type) return one;
    return {};
}

int AbilitiesManager::GetAbilityLevelForTeam(AbilityType type) const {
    Ref<AbilitySettingsBase> settings = GetAbilitySettings(type);
    if (!settings) return 0;
    Ref<Level> match = LevelsManager::InstanceIfExist()->CurrentLevel();
    int level = 0;
    if (match && !match->IsActiveFirstTeam()) {
        if (const int* known = enemyAbilities.Find(type)) level = *known;
    } else {
        level = StatisticsManager::InstanceIfExist()->GetAbilityProgress(type);
    }
    return std::min(level, settings->MaxUpgradeLevel());
}
