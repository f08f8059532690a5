/*
 * Sorts bone names into body parts and weights damage by part: a hit worth 100 counts 175 on the
 * head and 30 on the hat.
 */
#include "game/characters/BodyParts.h"

BodyPartsType BodyPartsHelper::TypeByName(std::string_view name) {
    auto has = [name](std::string_view part) { return name.find(part) != name.npos; };
    if (has("head")) return BodyPartsType::BodyPartsTypeHead;
    if (has("body")) return BodyPartsType::BodyPartsTypeBody;
    if (has("thigh") || has("shin")) return BodyPartsType::BodyPartsTypeLegs;
    // Compared whole, unlike the bones, which match on any part of their name.
    if (name == "hat") return BodyPartsType::BodyPartsTypeHat;
    return BodyPartsType::BodyPartsTypeNone;
}

float BodyPartsHelper::DamageRatio(BodyPartsType part) {
    if (part == BodyPartsType::BodyPartsTypeHead) return 1.75f;
    if (part == BodyPartsType::BodyPartsTypeLegs) return 0.75f;
    if (part == BodyPartsType::BodyPartsTypeHat) return 0.3f;
    return 1;
}
