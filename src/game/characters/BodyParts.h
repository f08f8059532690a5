#pragma once
// The zones of a body: where a blow costs more, and where less.

#include <string_view>

#include "engine/core/Enum.h"

ENUM(BodyPartsType, BodyPartsTypeNone = 0, BodyPartsTypeHead = 1, BodyPartsTypeBody = 2,
     BodyPartsTypeLegs = 3, BodyPartsTypeHat = 4)

struct BodyPartsHelper {
    static BodyPartsType TypeByName(std::string_view name);  // of a bone or the "hat"; arms are none
    static float DamageRatio(BodyPartsType type);
};
