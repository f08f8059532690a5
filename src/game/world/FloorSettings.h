#pragma once
// A profile of the ground, chosen by the number of matches won. PredefinedFloor ignores it.

#include "engine/core/Class.h"

struct FloorSettings {
    int winsCount = 0, maxHeight = 1, minHeight = -1, minStraightParts = 1, maxStraightParts = 5;
    RECORD(FloorSettings, winsCount, maxHeight, minHeight, minStraightParts, maxStraightParts)
};
