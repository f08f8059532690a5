#pragma once
// A profile of the ground, chosen by how many duels the player has won. A level floor reads none of it.

#include "engine/core/Class.h"

struct FloorSettings {
    int winsCount = 0, maxHeight = 1, minHeight = -1, minStraightParts = 1, maxStraightParts = 5;
    RECORD(FloorSettings, winsCount, maxHeight, minHeight, minStraightParts, maxStraightParts)
};
