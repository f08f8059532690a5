#pragma once
// What a developer switches on for a while without building anew: assets/GameSettings.csv, a key and a number
// in each line. Above 0 is on; what isn't there is off.

#include "utils/SingletonSceneBehaviour.h"

class GameSettings : public SingletonSceneBehaviour<GameSettings> {
public:
    FIELDS(GameSettings, SingletonSceneBehaviour<GameSettings>)
    static constexpr const char* FILE_NAME = "GameSettings";

    // No part of the game asks for these two yet.
    static bool IsAllWeaponsUnlocked() { return isAllWeaponsUnlocked; }
    static bool NeedSkipIntroScene() { return needSkipIntroScene; }
    static bool NeedShowDebug() { return needShowDebug; }  // the menu of DebugMenu

    static void Read(std::string_view table);  // a value that is no number ends it, with a message
    void OnWake() override;

private:
    static inline bool isAllWeaponsUnlocked = false, needSkipIntroScene = false, needShowDebug = false;
};
