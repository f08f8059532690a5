#pragma once
// The campaign as data: worlds hold stages, a stage is a run of duels against the computer.

#include "engine/scene/Resources.h"
#include "game/characters/CharacterAccessType.h"
#include "meta/StageReward.h"

enum class AbilityType : int;
enum class CharacterNameType : int;
enum class LocationType : int;

// Damage of a hit in health points, by how the player got the fighter.
struct DamageConfiguration {
    float freeCharacterBaseDamage = 25, adCharacterBaseDamage = 25, paidCharacterBaseDamage = 25;
    float Damage(CharacterAccessType access) const;
    RECORD(DamageConfiguration, freeCharacterBaseDamage, adCharacterBaseDamage, paidCharacterBaseDamage)
};

// Health of each opponent; 0 or less keeps that of the blueprint.
struct HealthConfiguration {
    int freeCharacterBaseHealth = 0, adCharacterBaseHealth = 0, paidCharacterBaseHealth = 0;
    int Damage(CharacterAccessType access) const;  // returns the health; named as in DamageConfiguration
    RECORD(HealthConfiguration, freeCharacterBaseHealth, adCharacterBaseHealth, paidCharacterBaseHealth)
};

// Range of the hit probability; 1 always hits.
struct AccuracyRange {
    float minAccuracy = 0, maxAccuracy = 0;
    RECORD(AccuracyRange, minAccuracy, maxAccuracy)
};

// The opponent's hit probabilities, by how the player got the fighter. The maps hold one range for each
// throw; later throws use the base range.
struct AccuracyConfiguration {
    AccuracyRange freeCharacterBaseAccuracy, adCharacterBaseAccuracy, paidCharacterBaseAccuracy;
    std::vector<AccuracyRange> freeCharacterBaseAccuracyMap, adCharacterBaseAccuracyMap,
        paidCharacterBaseAccuracyMap;
    float Accuracy(CharacterAccessType access, int shotNum) const;
    RECORD(AccuracyConfiguration, freeCharacterBaseAccuracy, freeCharacterBaseAccuracyMap,
           adCharacterBaseAccuracy, adCharacterBaseAccuracyMap, paidCharacterBaseAccuracy,
           paidCharacterBaseAccuracyMap)
};

// One duel of a stage.
class LevelConfiguration : public SettingsAsset {
public:
    static constexpr const char* AUTO_MATCH_PLAYER_NUMBER_NAME = "Auto";
    FIELDS(LevelConfiguration, SettingsAsset, playerCount, enemy, enemyCount, location, placerName,
           enemyPlacerName, initialHealth, enemyWeaponActivateProbability, enemyAbilities, damageOverrideMap,
           enemyAccuracyOverrideMap, enemyHealthOverrideMap, enemyDamageOverrideMap)

    int PlayerCount() const { return playerCount; }
    CharacterNameType Enemy() const { return enemy; }
    int EnemyCount() const { return enemyCount; }
    LocationType Location() const { return location; }
    const std::string& PlacerName() const { return placerName; }
    const std::string& EnemyPlacerName() const { return enemyPlacerName; }
    int Health() const { return initialHealth; }  // of each of the player's fighters; 100 is full
    bool HasLessHealth() const { return initialHealth < 100; }
    bool EnemyWeaponActivate() const;  // whether the opponent taps his weapon in flight; random each time
    const Dictionary<AbilityType, int>& EnemyAbilities() const { return enemyAbilities; }
    int GetEnemyAbilityLevel(AbilityType ability) const { return enemyAbilities.Get(ability); }
    float DamageOverride(CharacterAccessType access) const { return damageOverrideMap.Damage(access); }
    float EnemyDamageOverride(CharacterAccessType access) const {
        return enemyDamageOverrideMap.Damage(access);
    }
    float EnemyAccuracyOverride(CharacterAccessType access, int shotNum) const {
        return enemyAccuracyOverrideMap.Accuracy(access, shotNum);
    }
    int EnemyHealthOverride(CharacterAccessType access) const {
        return enemyHealthOverrideMap.Damage(access);
    }

private:
    int playerCount = 3;
    CharacterNameType enemy{};
    int enemyCount = 3;
    LocationType location{};
    std::string placerName = AUTO_MATCH_PLAYER_NUMBER_NAME, enemyPlacerName = AUTO_MATCH_PLAYER_NUMBER_NAME;
    int initialHealth = 100;
    float enemyWeaponActivateProbability = 1;
    Dictionary<AbilityType, int> enemyAbilities;  // levels; the opponent uses the abilities in this order
    DamageConfiguration damageOverrideMap, enemyDamageOverrideMap;
    AccuracyConfiguration enemyAccuracyOverrideMap;
    HealthConfiguration enemyHealthOverrideMap;
};

// What the versus screen shows of a fighter.
struct CharacterScreenInfo {
    CharacterNameType nameType{};
    std::vector<AbilityType> abilities;
    bool isDefeated = false;
};

class StageConfiguration : public SettingsAsset {
public:
    FIELDS(StageConfiguration, SettingsAsset, levels, freeCharacters, adAccessCharacters, paidCharacter,
           paidCharacterPrice, playerAbilities, stageReward, additionalAdCharacters, additionalPaidCharacters)

    int LevelsCount() const { return int(levels.size()); }
    Ref<::LevelConfiguration> LevelConfig(int index) const;
    // Each call returns a random character from the stage's list.
    CharacterNameType FreeCharacter() const { return GetRandomCharacter(freeCharacters); }
    CharacterNameType AdCharacter() const { return GetRandomCharacter(adAccessCharacters); }
    CharacterNameType PaidCharacter() const { return GetRandomCharacter(paidCharacter); }
    int PaidCharacterPrice() const { return paidCharacterPrice; }
    int AdditionalAdCharacters() const { return additionalAdCharacters; }
    int AdditionalPaidCharacters() const { return additionalPaidCharacters; }
    const std::vector<AbilityType>& PlayerAbilities() const { return playerAbilities; }
    std::vector<CharacterScreenInfo> GetEnemiesInfo() const;
    const std::vector<StageRewardItem>& GetReward(bool isWin, bool isFirst) const;
    const std::vector<StageRewardItem>& GetWinAdReward() const { return stageReward.watchAdWinReward; }
    const std::vector<StageRewardItem>& GetLoseAdReward() const { return stageReward.watchAdLoseReward; }

private:
    static CharacterNameType GetRandomCharacter(const std::vector<CharacterNameType>& list);

    std::vector<Ref<::LevelConfiguration>> levels;
    std::vector<CharacterNameType> freeCharacters, adAccessCharacters, paidCharacter;
    int paidCharacterPrice = 0;
    std::vector<AbilityType> playerAbilities;
    StageReward stageReward;
    int additionalAdCharacters = 0, additionalPaidCharacters = 0;
};

class WorldConfiguration : public SettingsAsset {
public:
    FIELDS(WorldConfiguration, SettingsAsset, id, isComingSoon, displayName, stages, view)
    int Id() const { return id; }
    bool IsComingSoon() const { return isComingSoon; }
    const std::string& DisplayName() const { return displayName; }
    const std::vector<Ref<StageConfiguration>>& Stages() const { return stages; }
    const std::string& View() const { return view; }  // layout that shows the world in the menu

private:
    int id = 0;
    bool isComingSoon = false;
    std::string displayName, view;
    std::vector<Ref<StageConfiguration>> stages;
};
