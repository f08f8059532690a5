/*
 * Identifies locations by fixed numbers; 1 is skipped, so they aren't indices.
 */
#pragma once

#include "engine/core/Enum.h"

ENUM(LocationType, None = 0, Desert = 2, Brooklyn = 3, Cemetry = 4, City = 5, Space = 6, Camp = 7,
     Village = 8, VillageZombies = 9, Winter = 10, Volcano = 11, Tropico = 12, Swamps = 13)
