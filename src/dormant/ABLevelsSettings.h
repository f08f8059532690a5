/*
 * Keeps two separate sets of data in one settings asset: values for single levels, found by the
 * level's index, and a list of floors that is handed out whole. Callers can only read them, since
 * both getters return const access to what the settings own.
 */
#pragma once
// Level settings for A/B tests: distance between the teams, health and ground. In
// assets/settings/ABLevelsSettings.json.

#include "game/world/FloorSettings.h"
#include "utils/AssetBackedSingleton.h"

class ABLevelsSettings : public AssetBackedSingleton<ABLevelsSettings> {
public:
    struct LevelSettings {
        float MinLeftSpotDistance = 0, MaxLeftSpotDistance = 0, MinRightSpotDistance = 0,
              MaxRightSpotDistance = 0, MinHealthValue = 0;
        int ShotsAmountTillDeath = 0;
        RECORD(LevelSettings, MinLeftSpotDistance, MaxLeftSpotDistance, MinRightSpotDistance,
               MaxRightSpotDistance, MinHealthValue, ShotsAmountTillDeath)
    };
    FIELDS(ABLevelsSettings, AssetBackedSingleton<ABLevelsSettings>, levelSettings, customFloorSettings)

    const LevelSettings* GetAbSettingsForLevel(int levelIndex) const {
        // Not every level needs an entry, so check the pointer for null before using it.
        return levelSettings.Find(levelIndex);
    }
    const std::vector<FloorSettings>& GetCustomFloorSettings() const { return customFloorSettings; }

private:
    Dictionary<int, LevelSettings> levelSettings;
    std::vector<FloorSettings> customFloorSettings;
};
