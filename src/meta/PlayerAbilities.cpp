// What the player owns of the tricks, takes along and improves: the part of AbilitiesManager that lives on
// his profile.

#include "engine/core/Random.h"
#include "game/abilities/AbilitiesManager.h"
#include "game/abilities/AbilitySettings.h"
#include "meta/AchievementsManager.h"
#include "meta/StatisticsManager.h"

// The callers below use the result directly, so these methods need an existing StatisticsManager.
static Ref<StatisticsManager> Profile() {
    return StatisticsManager::InstanceIfExist();
}
static bool Holds(const std::vector<AbilityType>& list, AbilityType type) {
    return std::find(list.begin(), list.end(), type) != list.end();
}

// -------------------------------------------------------------------------------------------- before a stage

void AbilitiesManager::SetAvailableAbilitiesAmount(CharacterAccessType access) {
    // SetInitialPlayerAbilities reads this limit when it fills the slots, so it has to be set
    // before.
    maxSelectedAbilitiesAmount = access == CharacterAccessType::Paid ? 4 : 3;
}

// Slots beyond the given list are filled at random: with a limit of 4 and two given abilities, the
// last two are drawn. Given abilities beyond the limit are ignored, and a given None leaves its
// slot out.
void AbilitiesManager::SetInitialPlayerAbilities(const std::vector<AbilityType>& abilities) {
    ResetAbilities();
    abilityActivatingCounts.Clear();
    for (int slot = 0; slot < maxSelectedAbilitiesAmount; ++slot) {
        const AbilityType ability =
            slot < int(abilities.size()) ? abilities[std::size_t(slot)] : GetRandomAbility();
        // Added at once, so that the next random draw sees it and doesn't pick it again.
        if (ability != AbilityType::None) availablePlayerAbilities.push_back(ability);
    }
}

// Returns None when the player already holds every unlocked ability.
AbilityType AbilitiesManager::GetRandomAbility() const {
    std::vector<AbilityType> free;
    for (const Ref<AbilitySettingsBase>& one : abilitySettings)
        if (one && IsAbilityUnlocked(one->AbilityType) && !Holds(availablePlayerAbilities, one->AbilityType))
            free.push_back(one->AbilityType);
    return free.empty() ? AbilityType::None : Random().Element(free);
}

void AbilitiesManager::LoadPlayerAbilities() {
    std::vector<AbilityType> stored;
    // Leaves out stored abilities that no longer have settings, and duplicates.
    for (AbilityType ability : Profile()->SelectedPlayerAbilities())
        if (GetAbilitySettings(ability) && !Holds(stored, ability)) stored.push_back(ability);
    // With nothing usable stored, both the current abilities and their counts stay as they are.
    if (stored.empty()) return;
    UpdateAbilities(stored);
    abilityActivatingCounts = Profile()->UsedPlayerAbilities();
}
void AbilitiesManager::SavePlayerAbilities() {
    Profile()->SetSelectedPlayerAbilities(availablePlayerAbilities);
    Profile()->SetUsedPlayerAbilities(abilityActivatingCounts);
}

// A negative price rules out rerolling, while a price of 0 needs no coins.
bool AbilitiesManager::HasEnoughMoneyToReroll() const {
    return rerollPrice >= 0 && Profile()->Coins() >= rerollPrice;
}

// The new abilities apply at once, but the coins are taken two frames later. Until then a second
// reroll is refused, as its check would still see the unpaid amount.
void AbilitiesManager::RerollAbilities(const std::vector<AbilityType>& abilities) {
    if (!HasEnoughMoneyToReroll() || payingForReroll.IsRunning()) return;
    UpdateAbilities(abilities);
    OnAbilitiesReroll();

    AnalyticsParameters parameters{{"sub_lvl_number", ToText(Profile()->LastPlayedLevel())}};
    for (std::size_t slot = 0; slot < abilities.size(); ++slot)
        parameters["ability_" + ToText(slot)] = ToText(abilities[slot]);
    StatisticsManager::SendFirebaseGdAnalytics("reroll_accept", parameters);

    // What is paid for stays, even when this duel is left and begun anew.
    payingForReroll = StartRoutine([](AbilitiesManager* self) -> Routine {
        // `self` is a parameter and not a capture: parameters are kept in the coroutine's own
        // frame, while captures would be gone with the lambda after the first wait.
        co_await NextFrame();
        co_await NextFrame();
        const CustomPlayerPrefs::Together stored;
        Profile()->DecreaseCoins(self->rerollPrice, "reroll", "reroll");
        Profile()->SetSelectedPlayerAbilities(self->availablePlayerAbilities);
    }(this));
}

// -------------------------------------------------------------------------------------- what the player owns

bool AbilitiesManager::IsAbilityUnlocked(AbilityType type) const {
    // A type without settings counts as locked, whatever the profile says.
    Ref<AbilitySettingsBase> settings = GetAbilitySettings(type);
    return settings && (settings->isInitialUnlocked || Profile()->IsUnlockedAbility(type));
}

std::vector<AbilityType> AbilitiesManager::LockedPlayerAbilities() const {
    std::vector<AbilityType> locked;
    for (const Ref<AbilitySettingsBase>& one : abilitySettings)
        if (one && !IsAbilityUnlocked(one->AbilityType)) locked.push_back(one->AbilityType);
    return locked;
}

void AbilitiesManager::UnlockAbility(AbilityType type) {
    const CustomPlayerPrefs::Together stored;
    Profile()->SetUnlockAbility(type);
    // Cleared after unlocking, so that an ability obtained this way ends up without the mark.
    SetAbilityIsNewStatus(type, false);
}
void AbilitiesManager::SetAbilityIsNewStatus(AbilityType type, bool isNew) {
    Profile()->SetAbilityIsNewStatus(type, isNew);
}
std::vector<AbilityType> AbilitiesManager::GetNewAbilities() const {
    std::vector<AbilityType> known = Profile()->GetNewAbilities();
    // Drops types without settings from the returned list; the profile itself isn't changed.
    std::erase_if(known, [this](AbilityType type) { return !GetAbilitySettings(type); });
    return known;
}

// --------------------------------------------------------------------------------------- levels and upgrades

int AbilitiesManager::GetAbilityLevel(AbilityType type) const {
    // Levels start at 0, and a negative stored progress is read as 0.
    return std::max(Profile()->GetAbilityProgress(type), 0);
}
bool AbilitiesManager::HasAvailableUpgrade(AbilityType type) const {
    return GetAbilityLevel(type) < GetAbilityMaxLevel(type);
}

// The price of a level is in that level's own entry: at level 0, the next upgrade costs what entry
// 1 says. It is a number of coins or of watched ads, depending on the ability's buyState, and 0 at
// the highest level.
int AbilitiesManager::UpgradePrice(AbilityType type) const {
    if (!HasAvailableUpgrade(type)) return 0;
    return GetAbilitySettings(type)->UpgradesData()[std::size_t(GetAbilityLevel(type) + 1)].upgradePrice;
}
bool AbilitiesManager::HasEnoughMoneyToUpgrade(AbilityType type) const {
    const int price = UpgradePrice(type);
    // A price of 0 means that there is nothing to buy, so it must not pass as affordable.
    return price > 0 && Profile()->Coins() >= price;
}
// Also true at the highest level, where the price is 0; check HasAvailableUpgrade first, as
// TryUpgradeAbility does.
bool AbilitiesManager::HasWatchedEnoughAdsToUpgrade(AbilityType type) const {
    return Profile()->GetVideosCountForAbility(type) >= UpgradePrice(type);
}
std::string AbilitiesManager::RewardedViewsUpgradePrice(AbilityType type) const {
    return Format("{0}/{1}", Profile()->GetVideosCountForAbility(type), UpgradePrice(type));
}

static BuyState BuyStateOf(const Ref<AbilitySettingsBase>& settings) {
    return settings ? settings->buyState : BuyState::None;
}

// Adds the view but doesn't upgrade; that takes a call of TryUpgradeAbility. Throws for abilities
// with another buyState or without settings.
void AbilitiesManager::AddViewForRewardedAbility(AbilityType type) {
    if (BuyStateOf(GetAbilitySettings(type)) != BuyState::RewardedVideoViews)
        throw std::logic_error(Format("Ability {0} is not unlocked with ads", type));
    Profile()->AddViewForRewardedAbility(type);
}

bool AbilitiesManager::TryUpgradeAbility(AbilityType type) {
    if (!HasAvailableUpgrade(type)) return false;
    const CustomPlayerPrefs::Together stored;
    switch (BuyStateOf(GetAbilitySettings(type))) {
        case BuyState::Coins:
            if (!HasEnoughMoneyToUpgrade(type)) return false;
            // Must be paid before Upgrade, because UpgradePrice follows the level: from level 1 it
            // reads entry 2, and after the upgrade it would read entry 3.
            Profile()->DecreaseCoins(UpgradePrice(type), "ability_type", PascalToSnakeCase(ToText(type)));
            break;
        case BuyState::RewardedVideoViews:
            if (!HasWatchedEnoughAdsToUpgrade(type)) return false;
            break;
        default:
            return false;
    }
    Upgrade(type);
    return true;
}

// Checks neither price nor highest level; TryUpgradeAbility does this beforehand.
void AbilitiesManager::Upgrade(AbilityType type) {
    Ref<StatisticsManager> profile = Profile();
    const int level = GetAbilityLevel(type) + 1;
    profile->SetTotalUpgrades(profile->TotalUpgrades() + 1);
    profile->SetUpgradeAbilityIndex(profile->UpgradeAbilityIndex() + 1);
    // Stored before OnAbilityUpgrade, so that its listeners already read the new level.
    profile->SetAbilityProgress(type, level);
    // Levels are reported from 1 upwards: the first upgrade goes from 0 to 1 and is sent as 2.
    StatisticsManager::SendFirebaseGdAnalytics("ability_upgrade",
                                               {{"ability_type", ToText(type)},
                                                {"level", ToText(level + 1)},
                                                {"last_stage", ToText(profile->LastPlayedStage() - 1)}});
    OnAbilityUpgrade(type);
    AchievementsManager::Instance()->RegisterEvent(AchievementType::UpgradeAbility, 1);
}
