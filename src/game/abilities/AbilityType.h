#pragma once
// What a team can use before it throws, one in a turn. The player knows them as tricks.

#include "engine/core/Enum.h"

ENUM(AbilityType, None = 0, Hercules, Freezing, Vampirism, DoubleArrows, Recruit, CriticalDamage, PreciseShot,
     DiagonalArrows, Ricochet, Dodge)
