#pragma once
// The game modes.

#include "engine/core/Enum.h"

FLAGS(GameType, None = 0, VSComputer = 1, VSHuman = 2, BirdsHunt = 4, AppleShoot = 8, Tournament = 16,
      Multiplayer = 32, Zombies = 64, Multiple = 128, FatalityTest = 512, ComputerVsComputer = 1024)

// True for modes that are played for a record instead of against an opponent.
constexpr bool IsForPoints(GameType type) {
    return type == GameType::BirdsHunt || type == GameType::AppleShoot || type == GameType::Zombies;
}
