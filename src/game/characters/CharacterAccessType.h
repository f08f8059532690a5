#pragma once
// How the player got the fighter for the current stage: for free, for an ad, or for coins.

#include "engine/core/Enum.h"

ENUM(CharacterAccessType, Free = 0, Ad = 1, Paid = 2)
