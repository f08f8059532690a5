/*
 * Answers questions about the campaign's data: values that depend on how the player got the
 * fighter, chances, duels and rewards. The assets aren't changed here; what varies between calls
 * comes from Random.
 */
#include "flow/campaign/Configurations.h"

#include "engine/core/Random.h"
#include "game/abilities/AbilityType.h"
#include "game/characters/CharacterNameType.h"
#include "game/world/LocationType.h"
#include "utils/CustomDebug.h"

REGISTER(LevelConfiguration)
REGISTER(StageConfiguration)
REGISTER(WorldConfiguration)

template <class T>
static const T& ByAccess(CharacterAccessType access, const T& free, const T& ad, const T& paid) {
    // Any access type other than Paid and Ad counts as free.
    return access == CharacterAccessType::Paid ? paid : access == CharacterAccessType::Ad ? ad : free;
}

float DamageConfiguration::Damage(CharacterAccessType access) const {
    return ByAccess(access, freeCharacterBaseDamage, adCharacterBaseDamage, paidCharacterBaseDamage);
}

int HealthConfiguration::Damage(CharacterAccessType access) const {
    return ByAccess(access, freeCharacterBaseHealth, adCharacterBaseHealth, paidCharacterBaseHealth);
}

float AccuracyConfiguration::Accuracy(CharacterAccessType access, int shotNum) const {
    const auto& map = ByAccess(access, freeCharacterBaseAccuracyMap, adCharacterBaseAccuracyMap,
                               paidCharacterBaseAccuracyMap);
    // Throws count from 0. With two ranges in the map, throws 0 and 1 use them; throw 2 and any
    // negative number use the base range.
    const AccuracyRange& range =
        shotNum >= 0 && shotNum < int(map.size())
            ? map[std::size_t(shotNum)]
            : ByAccess(access, freeCharacterBaseAccuracy, adCharacterBaseAccuracy, paidCharacterBaseAccuracy);
    // Drawn anew on each call, so two calls for the same throw can differ.
    return Random().Number(range.minAccuracy, range.maxAccuracy);
}

bool LevelConfiguration::EnemyWeaponActivate() const {
    return Random().Number() <= enemyWeaponActivateProbability;
}

Ref<LevelConfiguration> StageConfiguration::LevelConfig(int index) const {
    // An index out of range is logged and gives an empty reference, which the caller has to
    // expect.
    if (index >= 0 && index < LevelsCount()) return levels[std::size_t(index)];
    CustomDebug::LogErrorFormat("Does not have level with index :{0}", index);
    return {};
}

CharacterNameType StageConfiguration::GetRandomCharacter(const std::vector<CharacterNameType>& list) {
    return list.empty() ? CharacterNameType::None : Random().Element(list);
}

std::vector<CharacterScreenInfo> StageConfiguration::GetEnemiesInfo() const {
    std::vector<CharacterScreenInfo> infos;
    for (const Ref<::LevelConfiguration>& level : levels) {
        // One entry for each duel, in order: StagesManager uses the position in this list as the
        // index of the duel. isDefeated stays false here, since the asset knows nothing of
        // progress.
        CharacterScreenInfo& info = infos.emplace_back();
        info.nameType = level->Enemy();
        for (const auto& [ability, upgrade] : level->EnemyAbilities()) info.abilities.push_back(ability);
    }
    return infos;
}

const std::vector<StageRewardItem>& StageConfiguration::GetReward(bool isWin, bool isFirst) const {
    // After a defeat isFirst has no effect.
    if (!isWin) return stageReward.loseReward;
    return isFirst ? stageReward.winFirstReward : stageReward.winReward;
}
