#pragma once
// Counts what awards are given for.

#include "utils/SingletonSceneBehaviour.h"

ENUM(AchievementType, None = 0, Fatality = 1, Brutality = 2, SecondLife = 3, FirstWin = 4, WinARow3 = 5,
     WinARow4 = 6, WinARow5 = 7, WinARow6 = 8, WinARow7 = 9, Damage = 10, UpgradeAbility = 11,
     GetAdCharacters = 12, GetPaidCharacters = 13)

class AchievementsManager : public SingletonSceneBehaviour<AchievementsManager> {
public:
    FIELDS(AchievementsManager, SingletonSceneBehaviour<AchievementsManager>)
    static Event<AchievementType, int> OnEventRegistered;
    void RegisterEvent(AchievementType achievement, int value) { OnEventRegistered(achievement, value); }
};
