#pragma once
// How the player came to the fighter with whom he plays a stage: for nothing, for a video, or for coins.

#include "engine/core/Enum.h"

ENUM(CharacterAccessType, Free = 0, Ad = 1, Paid = 2)
