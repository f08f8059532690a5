#pragma once
// The kinds of match, and how the player came to the stage's character.

#include "engine/core/Enum.h"

FLAGS(GameType, None = 0, VSComputer = 1, VSHuman = 2, BirdsHunt = 4, AppleShoot = 8, Tournament = 16,
      Multiplayer = 32, Zombies = 64, Multiple = 128, FatalityTest = 512, ComputerVsComputer = 1024)

ENUM(CharacterAccessType, Free = 0, Ad = 1, Paid = 2)

// Played against a record, and not against anybody.
constexpr bool IsForPoints(GameType type) {
    return type == GameType::BirdsHunt || type == GameType::AppleShoot || type == GameType::Zombies;
}

// What awards are given for.
ENUM(AchievementType, None = 0, Fatality = 1, Brutality = 2, SecondLife = 3, FirstWin = 4, WinARow3 = 5,
     WinARow4 = 6, WinARow5 = 7, WinARow6 = 8, WinARow7 = 9, Damage = 10, UpgradeAbility = 11,
     GetAdCharacters = 12, GetPaidCharacters = 13)

ENUM(AbilityType, None = 0, Hercules, Freezing, Vampirism, DoubleArrows, Recruit, CriticalDamage, PreciseShot,
     DiagonalArrows, Ricochet, Dodge)
