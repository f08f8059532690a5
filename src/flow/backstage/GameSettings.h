#pragma once
// Developer settings that need no new build. Each line of assets/GameSettings.csv has a key and a number:
// above 0 means on. Settings that are missing are off.

#include "utils/SingletonSceneBehaviour.h"

class GameSettings : public SingletonSceneBehaviour<GameSettings> {
public:
    FIELDS(GameSettings, SingletonSceneBehaviour<GameSettings>)
    static constexpr const char* FILE_NAME = "GameSettings";

    static bool NeedShowDebug() { return needShowDebug; }  // shows the buttons of DebugMenu
    static void Read(std::string_view table);  // stops with a warning at a value that isn't a number
    void OnWake() override;

    // --- Not used by the game yet.
    static bool IsAllWeaponsUnlocked() { return isAllWeaponsUnlocked; }
    static bool NeedSkipIntroScene() { return needSkipIntroScene; }

private:
    static inline bool isAllWeaponsUnlocked = false, needSkipIntroScene = false, needShowDebug = false;
};
