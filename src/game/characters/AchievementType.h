#pragma once
// What each achievement is for. Some also unlock a fighter.

#include "engine/core/Enum.h"

ENUM(AchievementType, None = 0, Fatality = 1, Brutality = 2, SecondLife = 3, FirstWin = 4, WinARow3 = 5,
     WinARow4 = 6, WinARow5 = 7, WinARow6 = 8, WinARow7 = 9, Damage = 10, UpgradeAbility = 11,
     GetAdCharacters = 12, GetPaidCharacters = 13)
