/*
 * Manages the abilities of both sides, from the selection before a stage to their use in the
 * match. Levels, unlocked abilities and coins are kept by StatisticsManager, while the current
 * selection, the use counts and the opponent's abilities are kept here. SetInitialPlayerAbilities
 * makes the selection, LoadPlayerAbilities or RerollAbilities may replace it, and the start of a
 * campaign level stores it. The number of slots must be set before the selection is made or
 * loaded. Using an ability raises an event, which OnEnable connects to the match.
 */
#include "meta/AbilitiesManager.h"

#include "engine/core/Random.h"
#include "game/Match.h"
#include "game/MatchDirector.h"
#include "game/abilities/AbilitySettings.h"
#include "meta/AchievementsManager.h"
#include "meta/StatisticsManager.h"
#include "utils/StringExtension.h"

REGISTER(AbilitiesManager)

Event<> AbilitiesManager::OnAbilitiesReroll;
Event<AbilityType> AbilitiesManager::OnAbilityUpgrade, AbilitiesManager::OnPlayerAbilityActivated,
    AbilitiesManager::OnEnemyAbilityActivated;

// Callers use the result without a check, so StatisticsManager must exist before they run.
static Ref<StatisticsManager> Profile() {
    return StatisticsManager::InstanceIfExist();
}
static bool Contains(const std::vector<AbilityType>& list, AbilityType type) {
    return std::find(list.begin(), list.end(), type) != list.end();
}

void AbilitiesManager::OnEnable() {
    for (Event<AbilityType>* used : {&OnPlayerAbilityActivated, &OnEnemyAbilityActivated})
        Subscribe(*used, [](AbilityType type) { Match::OnAbilityActivated(type); });
    Subscribe(Match::OnPlayerShoot, &AbilitiesManager::Level_OnPlayerShoot);
    Subscribe(Match::OnStageLevelStart, &AbilitiesManager::Level_OnStageLevelStart);
    // Team 1 is the player, and every other number counts as the opponent. GetAbilityLevelForTeam
    // relies on this flag.
    Subscribe(Match::OnPlayerChanged, [this](int team) { isEnemysTurn = team != 1; });
}

// An empty result means that the type is None or has no settings, and other methods use this to
// tell whether an ability can be used at all. If two settings share a type, the first one wins.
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
    // The opponent's level comes from outside and may be too high: 7 with a maximum of 5 gives 5.
    // The inner max keeps the upper bound from falling below the lower one, for which std::clamp
    // is undefined.
    const int level = isEnemysTurn ? enemyAbilities.Get(type) : GetAbilityLevel(type);
    return std::clamp(level, 0, std::max(GetAbilityMaxLevel(type), 0));
}

// -------------------------------------------------------------------------------------------- before a stage

void AbilitiesManager::SetAvailableAbilitiesAmount(CharacterAccessType access) {
    maxSelectedAbilitiesAmount = access == CharacterAccessType::Paid ? 4 : 3;
}

// Place of an ability among the random ones; equal ones keep their order. In the match, a hand points at the
// first free ability, so those that may have no effect yet come last.
static int RandomSlotOrder(AbilityType type) {
    switch (type) {
        case AbilityType::Hercules:
            return 1;  // worth as much in a later turn
        case AbilityType::Ricochet:
            return 2;  // no effect on a single opponent
        case AbilityType::Vampirism:
            return 3;  // no effect at full health
        default:
            return 0;
    }
}

// The old selection is cleared first because the test for duplicates and the random draw both look
// at it. Given abilities needn't be unlocked, only have settings. An unknown or repeated one is
// replaced by a random one in the same slot.
void AbilitiesManager::SetInitialPlayerAbilities(const std::vector<AbilityType>& abilities) {
    ResetAbilities();
    abilityActivatingCounts.Clear();
    for (int slot = 0; slot < maxSelectedAbilitiesAmount; ++slot) {
        AbilityType ability = slot < int(abilities.size()) ? abilities[std::size_t(slot)] : AbilityType::None;
        if (!GetAbilitySettings(ability) || Contains(availablePlayerAbilities, ability))
            ability = GetRandomAbility();
        // None means that no unlocked ability is left to draw, so the selection can be shorter
        // than the number of slots.
        if (ability != AbilityType::None) availablePlayerAbilities.push_back(ability);
    }
    // Only slots beyond the given list are sorted. With 3 slots and the list A, A, the second slot
    // gets a random ability but keeps its place, and only the third slot is in the sorted range.
    const std::size_t lent = std::min(abilities.size(), availablePlayerAbilities.size());
    std::ranges::stable_sort(availablePlayerAbilities.begin() + std::ptrdiff_t(lent),
                             availablePlayerAbilities.end(), {}, RandomSlotOrder);
}

// Doesn't draw an ability twice, because SetInitialPlayerAbilities adds each one to the selection
// before it asks for the next.
AbilityType AbilitiesManager::GetRandomAbility() const {
    std::vector<AbilityType> free;
    for (const Ref<AbilitySettingsBase>& one : abilitySettings)
        if (one && IsAbilityUnlocked(one->AbilityType) &&
            !Contains(availablePlayerAbilities, one->AbilityType))
            free.push_back(one->AbilityType);
    return free.empty() ? AbilityType::None : Random().Element(free);
}

// Must run after SetInitialPlayerAbilities, whose selection fills the gaps and which would clear
// the counts restored here. If nothing usable is stored, the selection and the counts stay as they
// are.
void AbilitiesManager::LoadPlayerAbilities() {
    std::vector<AbilityType> stored;
    for (AbilityType ability : Profile()->SelectedPlayerAbilities())
        if (GetAbilitySettings(ability) && !Contains(stored, ability)) stored.push_back(ability);
    if (stored.empty()) return;
    // The player may have changed fighters since the abilities were stored, which changes the number of
    // slots. The stage's initial abilities fill free slots; abilities beyond the last slot are dropped.
    for (AbilityType drawn : availablePlayerAbilities)
        if (!Contains(stored, drawn)) stored.push_back(drawn);
    // Only ever shortens the list. With 3 slots, stored A, B and initial B, C, D first make A, B,
    // C, D, and then D is dropped.
    stored.resize(std::min(stored.size(), std::size_t(maxSelectedAbilitiesAmount)));
    UpdateAbilities(stored);
    // Activation prices depend on these counts, so they continue from where the interrupted stage
    // left off.
    abilityActivatingCounts = Profile()->UsedPlayerAbilities();
}
void AbilitiesManager::SavePlayerAbilities() {
    Profile()->SetSelectedPlayerAbilities(availablePlayerAbilities);
    Profile()->SetUsedPlayerAbilities(abilityActivatingCounts);
}

bool AbilitiesManager::HasEnoughMoneyToReroll() const {
    // Without the first test, a negative price, which turns rerolling off, would look affordable.
    return rerollPrice >= 0 && Profile()->Coins() >= rerollPrice;
}

void AbilitiesManager::RerollAbilities(const std::vector<AbilityType>& abilities) {
    // The coins are taken two frames later, so until then the balance still looks untouched. With
    // 100 coins and a price of 60, a second call in that time would pass the money test, and the
    // running routine is what stops it.
    if (!HasEnoughMoneyToReroll() || payingForReroll.IsRunning()) return;
    UpdateAbilities(abilities);
    // Stored at once, so that the player keeps them even if the game ends now.
    Profile()->SetSelectedPlayerAbilities(availablePlayerAbilities);
    Profile()->SetHasPaidForAbilities(true);
    Profile()->SetHasUnusedReroll(false);
    OnAbilitiesReroll();

    AnalyticsParameters parameters{{"sub_lvl_number", ToText(Profile()->LastPlayedLevel())}};
    for (std::size_t slot = 0; slot < abilities.size(); ++slot)
        parameters["ability_" + ToText(slot)] = ToText(abilities[slot]);
    StatisticsManager::SendFirebaseGdAnalytics("reroll_accept", parameters);

    payingForReroll = StartRoutine([this]() -> Routine {
        co_await NextFrame();
        co_await NextFrame();
        CustomPlayerPrefs::Save();
        Profile()->DecreaseCoins(rerollPrice, "reroll", "reroll");
    });
}

// -------------------------------------------------------------------------------------- what the player owns

bool AbilitiesManager::IsAbilityUnlocked(AbilityType type) const {
    Ref<AbilitySettingsBase> settings = GetAbilitySettings(type);
    return settings && (settings->isInitialUnlocked || Profile()->IsUnlockedAbility(type));
}

std::vector<AbilityType> AbilitiesManager::LockedPlayerAbilities() const {
    std::vector<AbilityType> locked;
    for (const Ref<AbilitySettingsBase>& one : abilitySettings)
        if (one && !IsAbilityUnlocked(one->AbilityType)) locked.push_back(one->AbilityType);
    return locked;
}

// Also removes the "new" mark, so that GetNewAbilities stops listing the ability.
void AbilitiesManager::UnlockAbility(AbilityType type) {
    Profile()->SetUnlockAbility(type);
    SetAbilityIsNewStatus(type, false);
}
void AbilitiesManager::SetAbilityIsNewStatus(AbilityType type, bool isNew) {
    Profile()->SetAbilityIsNewStatus(type, isNew);
}
std::vector<AbilityType> AbilitiesManager::GetNewAbilities() const {
    std::vector<AbilityType> known = Profile()->GetNewAbilities();
    // The profile may name abilities that have no settings here.
    std::erase_if(known, [this](AbilityType type) { return !GetAbilitySettings(type); });
    return known;
}

// --------------------------------------------------------------------------------------- levels and upgrades

int AbilitiesManager::GetAbilityLevel(AbilityType type) const {
    // Negative progress counts as level 0, which keeps the index in UpgradePrice at 1 or higher.
    return std::max(Profile()->GetAbilityProgress(type), 0);
}
bool AbilitiesManager::HasAvailableUpgrade(AbilityType type) const {
    return GetAbilityLevel(type) < GetAbilityMaxLevel(type);
}

// The price is stored with the level it leads to, so at level 0 it is read from entry 1. The test
// above the lookup also guarantees that settings exist, because without them the highest level is
// 0 and no upgrade is available.
int AbilitiesManager::UpgradePrice(AbilityType type) const {
    if (!HasAvailableUpgrade(type)) return 0;
    return GetAbilitySettings(type)->UpgradesData()[std::size_t(GetAbilityLevel(type) + 1)].upgradePrice;
}
bool AbilitiesManager::HasEnoughMoneyToUpgrade(AbilityType type) const {
    const int price = UpgradePrice(type);
    // A price of 0 means that there is nothing to buy, and without the first test any balance
    // would be enough for it.
    return price > 0 && Profile()->Coins() >= price;
}
// Also true at the highest level, where the price is 0, so check HasAvailableUpgrade first, as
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

// Throws for abilities sold in another way and for those without settings.
void AbilitiesManager::AddViewForRewardedAbility(AbilityType type) {
    if (BuyStateOf(GetAbilitySettings(type)) != BuyState::RewardedVideoViews)
        throw std::logic_error(Format("Ability {0} is not unlocked with ads", type));
    Profile()->AddViewForRewardedAbility(type);
}

// Coins are taken before Upgrade raises the level, because UpgradePrice reads the current level
// and would afterwards give the price of the next step. Watched ads are only compared with the
// price and not used up here.
bool AbilitiesManager::TryUpgradeAbility(AbilityType type) {
    if (!HasAvailableUpgrade(type)) return false;
    switch (BuyStateOf(GetAbilitySettings(type))) {
        case BuyState::Coins:
            if (!HasEnoughMoneyToUpgrade(type)) return false;
            Profile()->DecreaseCoins(UpgradePrice(type), "ability_type",
                                     StringExtension::PascalToSnakeCase(ToText(type)));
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

// Levels are stored from 0 but sent to analytics from 1: the first upgrade stores 1 and sends 2.
// The new level is stored before OnAbilityUpgrade, so handlers already read it.
void AbilitiesManager::Upgrade(AbilityType type) {
    Ref<StatisticsManager> profile = Profile();
    const int level = GetAbilityLevel(type) + 1;
    profile->SetTotalUpgrades(profile->TotalUpgrades() + 1);
    profile->SetUpgradeAbilityIndex(profile->UpgradeAbilityIndex() + 1);
    profile->SetAbilityProgress(type, level);
    StatisticsManager::SendFirebaseGdAnalytics("ability_upgrade",
                                               {{"ability_type", ToText(type)},
                                                {"level", ToText(level + 1)},
                                                {"last_stage", ToText(profile->LastPlayedStage() - 1)}});
    OnAbilityUpgrade(type);
    AchievementsManager::Instance()->RegisterEvent(AchievementType::UpgradeAbility, 1);
}

// ---------------------------------------------------------------------------------------------- the opponent

void AbilitiesManager::SetEnemyAbilities(const Dictionary<AbilityType, int>& abilities) {
    enemyAbilities.Clear();
    currentEnemyAbilityNumber = 0;
    for (const auto& [ability, level] : abilities)
        if (int(enemyAbilities.Size()) < maxEnemyAbilities) enemyAbilities[ability] = level;
}

std::vector<AbilityType> AbilitiesManager::SelectedEnemyAbilities() const {
    std::vector<AbilityType> abilities;
    for (const auto& [ability, level] : enemyAbilities) abilities.push_back(ability);
    return abilities;
}

// The index moves on before handlers run. With two abilities, the first two calls use places 0 and
// 1, and a third does nothing.
void AbilitiesManager::ActivateEnemyAbility() {
    const std::vector<AbilityType> abilities = SelectedEnemyAbilities();
    if (currentEnemyAbilityNumber < int(abilities.size()))
        OnEnemyAbilityActivated(abilities[std::size_t(currentEnemyAbilityNumber++)]);
}

// ---------------------------------------------------------------------------------------------- in the match

// Only the campaign has abilities.
void AbilitiesManager::Level_OnStageLevelStart() {
    // Both flags are reset in every kind of match. No running match is treated like one outside
    // the campaign, so both sides lose their abilities.
    IsAbilityActivatedThisTurn = isEnemysTurn = false;
    Ref<Match> match = Match::Running();
    if (match && match->CurrentSettings().isCampaign) return SavePlayerAbilities();
    ResetAbilities();
    ResetEnemyAbilities();
}

// The price follows from how often the ability has been used so far. A type without settings gets
// the same -1 as one that is used up.
int AbilitiesManager::AbilityActivatePrice(AbilityType type) const {
    Ref<AbilitySettingsBase> settings = GetAbilitySettings(type);
    return settings ? settings->ActivatePrice(abilityActivatingCounts.Get(type)) : -1;
}

// Counts the use before the event, so a handler that asks for the price gets that of the next use.
// The price isn't checked here. The flag stays set until the player shoots or a new level starts.
void AbilitiesManager::ActivatePlayerAbility(AbilityType type) {
    ++abilityActivatingCounts[type];
    IsAbilityActivatedThisTurn = true;
    OnPlayerAbilityActivated(type);
}
