/*
 * Binds the campaign's settings and saved progress to names, and works out values from them.
 * Levels, stages and worlds are registered settings assets; the other types are plain parts with a
 * Describe only. Damage, health and accuracy each depend on how the player got the character, and
 * all choose through ByAccess. Progress is kept apart from the settings: StagesInfo counts wins by
 * stage index and grows as stages are won.
 */
#include "game/flow/campaign/Configurations.h"

#include "engine/core/Random.h"
#include "utils/CustomDebug.h"

REGISTER(LevelConfiguration)
REGISTER(StageConfiguration)
REGISTER(WorldConfiguration)

template <class T>
static const T& ByAccess(CharacterAccessType access, const T& free, const T& ad, const T& paid) {
    // Whatever is neither Paid nor Ad counts as free. The result refers to one of the arguments,
    // so pass members, as the callers here do, and not temporaries.
    return access == CharacterAccessType::Paid ? paid : access == CharacterAccessType::Ad ? ad : free;
}

void DamageConfiguration::Describe(Class<DamageConfiguration>& c) {
    c.Field("freeCharacterBaseDamage", &DamageConfiguration::freeCharacterBaseDamage);
    c.Field("adCharacterBaseDamage", &DamageConfiguration::adCharacterBaseDamage);
    c.Field("paidCharacterBaseDamage", &DamageConfiguration::paidCharacterBaseDamage);
}

float DamageConfiguration::Damage(CharacterAccessType access) const {
    return ByAccess(access, freeCharacterBaseDamage, adCharacterBaseDamage, paidCharacterBaseDamage);
}

void HealthConfiguration::Describe(Class<HealthConfiguration>& c) {
    c.Field("freeCharacterBaseHealth", &HealthConfiguration::freeCharacterBaseHealth);
    c.Field("adCharacterBaseHealth", &HealthConfiguration::adCharacterBaseHealth);
    c.Field("paidCharacterBaseHealth", &HealthConfiguration::paidCharacterBaseHealth);
}

int HealthConfiguration::Damage(CharacterAccessType access) const {
    // The base health for this kind of access.
    return ByAccess(access, freeCharacterBaseHealth, adCharacterBaseHealth, paidCharacterBaseHealth);
}

void AccuracyRange::Describe(Class<AccuracyRange>& c) {
    c.Field("minAccuracy", &AccuracyRange::minAccuracy);
    c.Field("maxAccuracy", &AccuracyRange::maxAccuracy);
}

void AccuracyConfiguration::Describe(Class<AccuracyConfiguration>& c) {
    using A = AccuracyConfiguration;
    c.Field("freeCharacterBaseAccuracy", &A::freeCharacterBaseAccuracy);
    c.Field("freeCharacterBaseAccuracyMap", &A::freeCharacterBaseAccuracyMap);
    c.Field("adCharacterBaseAccuracy", &A::adCharacterBaseAccuracy);
    c.Field("adCharacterBaseAccuracyMap", &A::adCharacterBaseAccuracyMap);
    c.Field("paidCharacterBaseAccuracy", &A::paidCharacterBaseAccuracy);
    c.Field("paidCharacterBaseAccuracyMap", &A::paidCharacterBaseAccuracyMap);
}

// Draws a new number at each call, so two calls for the same shot can differ: call once per shot
// and keep the result.
float AccuracyConfiguration::Accuracy(CharacterAccessType access, int shotNum) const {
    const auto& map = ByAccess(access, freeCharacterBaseAccuracyMap, adCharacterBaseAccuracyMap,
                               paidCharacterBaseAccuracyMap);
    // Shots count from 0. With a map of two ranges, shots 0 and 1 use their own, and shot 2 and
    // later, or a negative number, fall back to the base range of the same access type.
    const AccuracyRange& range =
        shotNum >= 0 && shotNum < int(map.size())
            ? map[std::size_t(shotNum)]
            : ByAccess(access, freeCharacterBaseAccuracy, adCharacterBaseAccuracy, paidCharacterBaseAccuracy);
    return Random().Number(range.minAccuracy, range.maxAccuracy);
}

void LevelConfiguration::Describe(Class<LevelConfiguration>& c) {
    using L = LevelConfiguration;
    c.Extends<SettingsAsset>();
    c.Field("playerCount", &L::playerCount);
    c.Field("enemy", &L::enemy);
    c.Field("enemyCount", &L::enemyCount);
    c.Field("location", &L::location);
    c.Field("placerName", &L::placerName);
    c.Field("enemyPlacerName", &L::enemyPlacerName);
    c.Field("initialHealth", &L::initialHealth);
    c.Field("enemyWeaponActivateProbability", &L::enemyWeaponActivateProbability);
    c.Field("enemyAbilities", &L::enemyAbilities);
    c.Field("damageOverrideMap", &L::damageOverrideMap);
    c.Field("enemyAccuracyOverrideMap", &L::enemyAccuracyOverrideMap);
    c.Field("enemyHealthOverrideMap", &L::enemyHealthOverrideMap);
    c.Field("enemyDamageOverrideMap", &L::enemyDamageOverrideMap);
}

bool LevelConfiguration::EnemyWeaponActivate() const {
    // A new draw each time: ask once for each decision.
    return Random().Number() <= enemyWeaponActivateProbability;
}

void StageConfiguration::Describe(Class<StageConfiguration>& c) {
    using S = StageConfiguration;
    c.Extends<SettingsAsset>();
    c.Field("levels", &S::levels);
    c.Field("freeCharacters", &S::freeCharacters);
    c.Field("adAccessCharacters", &S::adAccessCharacters);
    c.Field("paidCharacter", &S::paidCharacter);
    c.Field("paidCharacterPrice", &S::paidCharacterPrice);
    c.Field("playerAbilities", &S::playerAbilities);
    c.Field("stageReward", &S::stageReward);
    c.Field("additionalAdCharacters", &S::additionalAdCharacters);
    c.Field("additionalPaidCharacters", &S::additionalPaidCharacters);
}

Ref<LevelConfiguration> StageConfiguration::LevelConfig(int index) const {
    // A wrong index is logged and gives an empty Ref, so the caller has to check the result.
    if (index >= 0 && index < LevelsCount()) return levels[std::size_t(index)];
    CustomDebug::LogErrorFormat("Does not have level with index :{0}", index);
    return {};
}

CharacterNameType StageConfiguration::GetRandomCharacter(const std::vector<CharacterNameType>& list) {
    // An empty list gives None and never reaches the draw, which needs an element to pick.
    return list.empty() ? CharacterNameType::None : Random().Element(list);
}

// One entry for each level, in the same order, so an index into the result is also a level index.
// Of the enemy's abilities only the kinds are passed on, not their upgrades.
std::vector<CharacterScreenInfo> StageConfiguration::GetEnemiesInfo() const {
    std::vector<CharacterScreenInfo> infos;
    for (const Ref<::LevelConfiguration>& level : levels) {
        // The reference holds only until the next emplace_back, which may move the vector; each
        // pass takes a new one.
        CharacterScreenInfo& info = infos.emplace_back();
        info.nameType = level->Enemy();
        for (const auto& [ability, upgrade] : level->EnemyAbilities()) info.abilities.push_back(ability);
    }
    return infos;
}

// isFirst matters only after a win. The result refers into this configuration, so copy it if it
// has to live longer.
const std::vector<StageRewardItem>& StageConfiguration::GetReward(bool isWin, bool isFirst) const {
    if (!isWin) return stageReward.loseReward;
    return isFirst ? stageReward.winFirstReward : stageReward.winReward;
}

void WorldConfiguration::Describe(Class<WorldConfiguration>& c) {
    using W = WorldConfiguration;
    c.Extends<SettingsAsset>();
    c.Field("id", &W::id);
    c.Field("isComingSoon", &W::isComingSoon);
    c.Field("displayName", &W::displayName);
    c.Field("stages", &W::stages);
    c.Field("view", &W::view);
}

void StagesInfo::Describe(Class<StagesInfo>& c) {
    c.Field("winsCount", &StagesInfo::winsCount);
}

int StagesInfo::StageWinsCount(int stageIndex) const {
    // A stage past the end has not been won yet, as the list grows only in AddWinsCount; it counts
    // as 0, and so does a negative index.
    return stageIndex >= 0 && stageIndex < int(winsCount.size()) ? winsCount[std::size_t(stageIndex)] : 0;
}

void StagesInfo::AddWinsCount(int stageIndex) {
    // Before the casts below, which would turn a negative index into a huge size.
    if (stageIndex < 0) return;
    // New entries start at 0. With two entries, a win in stage 4 makes five: stages 2 and 3 stay
    // at 0, and stage 4 goes to 1.
    if (winsCount.size() <= std::size_t(stageIndex)) winsCount.resize(std::size_t(stageIndex) + 1);
    int& wins = winsCount[std::size_t(stageIndex)];
    // Stops at the largest int, since going past it is undefined for a signed number.
    if (wins < std::numeric_limits<int>::max()) ++wins;
}

void WorldModel::Describe(Class<WorldModel>& c) {
    c.Field("stageIndex", &WorldModel::stageIndex);
    c.Field("isOpen", &WorldModel::isOpen);
}

void WorldsData::Describe(Class<WorldsData>& c) {
    c.Field("worlds", &WorldsData::worlds);
}
