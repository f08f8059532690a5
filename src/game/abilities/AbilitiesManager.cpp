/*
 * Finds ability settings by type and tracks how both sides use abilities during a stage. Match
 * events drive it: a change of player sets isEnemysTurn, which decides whose levels
 * GetAbilityLevelForTeam reads, and a stage start clears the turn state. The opponent's abilities
 * are used up through a running index, while the player's uses are counted per type to find the
 * next price. Both kinds of activation are announced through static events.
 */
#include "game/abilities/AbilitiesManager.h"

#include "game/abilities/AbilitySettings.h"
#include "game/match/Match.h"

REGISTER(AbilitiesManager)

Event<> AbilitiesManager::OnAbilitiesReroll;
Event<AbilityType> AbilitiesManager::OnAbilityUpgrade, AbilitiesManager::OnPlayerAbilityActivated,
    AbilitiesManager::OnEnemyAbilityActivated;

void AbilitiesManager::OnEnable() {
    Hear(Match::OnPlayerShoot, &AbilitiesManager::Level_OnPlayerShoot);
    Hear(Match::OnStageLevelStart, &AbilitiesManager::Level_OnStageLevelStart);
    Hear(Match::OnPlayerChanged, [this](int team) { isEnemysTurn = team != 1; });
}

// Empty slots are skipped, and None is ruled out so that settings whose type was left at None
// can't match.
Ref<AbilitySettingsBase> AbilitiesManager::GetAbilitySettings(AbilityType type) const {
    for (const Ref<AbilitySettingsBase>& one : abilitySettings)
        if (one && type != AbilityType::None && one->AbilityType == type) return one;
    return {};
}
std::vector<Ref<AbilitySettingsBase>> AbilitiesManager::UpgradableAbilities() const {
    std::vector<Ref<AbilitySettingsBase>> upgradable;
    for (const Ref<AbilitySettingsBase>& one : abilitySettings)
        if (one && one->HasUpgrades()) upgradable.push_back(one);
    return upgradable;
}

int AbilitiesManager::GetAbilityMaxLevel(AbilityType type) const {
    Ref<AbilitySettingsBase> settings = GetAbilitySettings(type);
    return settings ? settings->MaxUpgradeLevel() : 0;
}
int AbilitiesManager::GetAbilityLevelForTeam(AbilityType type) const {
    const int level = isEnemysTurn ? enemyAbilities.Get(type) : GetAbilityLevel(type);
    // The inner max keeps the upper bound at 0 when settings have no levels, where the maximum is
    // -1. With three entries the maximum is 2, so a stored level of 5 counts as 2.
    return std::clamp(level, 0, std::max(GetAbilityMaxLevel(type), 0));
}

// ---------------------------------------------------------------------------------------------- the opponent

void AbilitiesManager::SetEnemyAbilities(const Dictionary<AbilityType, int>& abilities) {
    enemyAbilities.Clear();
    // The number is a position in enemyAbilities, so it must restart whenever that list is
    // replaced.
    currentEnemyAbilityNumber = 0;
    for (const auto& [ability, level] : abilities)
        if (int(enemyAbilities.Size()) < maxEnemyAbilities) enemyAbilities[ability] = level;
}

std::vector<AbilityType> AbilitiesManager::SelectedEnemyAbilities() const {
    std::vector<AbilityType> abilities;
    for (const auto& [ability, level] : enemyAbilities) abilities.push_back(ability);
    return abilities;
}

// Once the position reaches the end of the list, further calls do nothing.
void AbilitiesManager::ActivateEnemyAbility() {
    const std::vector<AbilityType> abilities = SelectedEnemyAbilities();
    if (currentEnemyAbilityNumber < int(abilities.size()))
        OnEnemyAbilityActivated(abilities[std::size_t(currentEnemyAbilityNumber++)]);
}

// ---------------------------------------------------------------------------------------------- in the match

// Tricks belong to the campaign: elsewhere both sides have the same.
void AbilitiesManager::Level_OnStageLevelStart() {
    IsAbilityActivatedThisTurn = isEnemysTurn = false;
    Ref<Match> match = Match::Running();
    if (match && match->Numbers().isPlayersOwn) return SavePlayerAbilities();
    ResetAbilities();
    ResetEnemyAbilities();
}

int AbilitiesManager::AbilityActivatePrice(AbilityType type) const {
    Ref<AbilitySettingsBase> settings = GetAbilitySettings(type);
    // The uses so far are the index of the next one: with prices {0, 1}, the first use costs 0,
    // the second 1, and the third gives -1.
    return settings ? settings->ActivatePrice(abilityActivatingCounts.Get(type)) : -1;
}

void AbilitiesManager::ActivatePlayerAbility(AbilityType type) {
    // Counted before the event, so that a listener asking for the price gets that of the next use.
    ++abilityActivatingCounts[type];
    IsAbilityActivatedThisTurn = true;
    OnPlayerAbilityActivated(type);
}
