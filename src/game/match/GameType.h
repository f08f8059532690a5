#pragma once
// The kinds of match.

#include "engine/core/Enum.h"

FLAGS(GameType, None = 0, VSComputer = 1, VSHuman = 2, BirdsHunt = 4, AppleShoot = 8, Tournament = 16,
      Multiplayer = 32, Zombies = 64, Multiple = 128, FatalityTest = 512, ComputerVsComputer = 1024)

// Played against a record, and not against anybody.
constexpr bool IsForPoints(GameType type) {
    return type == GameType::BirdsHunt || type == GameType::AppleShoot || type == GameType::Zombies;
}
