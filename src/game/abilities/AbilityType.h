#pragma once
// The tricks.

#include "engine/core/Enum.h"

ENUM(AbilityType, None = 0, Hercules, Freezing, Vampirism, DoubleArrows, Recruit, CriticalDamage, PreciseShot,
     DiagonalArrows, Ricochet, Dodge)
