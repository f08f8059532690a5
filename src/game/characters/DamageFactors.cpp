/*
 * Builds the named factors of a hit and multiplies that same list, so the total always matches the
 * factors shown.
 */
#include "game/characters/DamageFactors.h"

#include "game/HitRecords.h"
#include "game/characters/BodyParts.h"

std::vector<std::pair<const char*, float>> DamageFactors(const CollisionInfo& hit) {
    const BodyPartsType struck = BodyPartsHelper::TypeByName(hit.boneName);
    return {{"part", hit.damage.part},
            {"share", hit.damage.share},
            {"speed", hit.damage.speed},
            {"ability", hit.damage.abilityFactor},
            {"distance", hit.damage.distanceFactor},
            {"body", BodyPartsHelper::DamageRatio(struck)}};
}

float DamageOf(const CollisionInfo& hit) {
    // 1 leaves a product unchanged; a single factor of 0 makes the result 0.
    float damage = 1;
    for (const auto& [name, factor] : DamageFactors(hit)) damage *= factor;
    return damage;
}
