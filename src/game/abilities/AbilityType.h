#pragma once
// Abilities: a team can use one per turn, before it throws.

#include "engine/core/Enum.h"

ENUM(AbilityType, None = 0, Hercules, Freezing, Vampirism, DoubleArrows, Recruit, CriticalDamage, PreciseShot,
     DiagonalArrows, Ricochet, Dodge)
