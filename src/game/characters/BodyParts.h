#pragma once
// Body parts, and the damage factor of each.

#include <string_view>

#include "engine/core/Enum.h"

ENUM(BodyPartsType, BodyPartsTypeNone = 0, BodyPartsTypeHead = 1, BodyPartsTypeBody = 2,
     BodyPartsTypeLegs = 3, BodyPartsTypeHat = 4)

struct BodyPartsHelper {
    static BodyPartsType TypeByName(std::string_view name);  // a bone or "hat"; returns None for arms
    static float DamageRatio(BodyPartsType type);
};
