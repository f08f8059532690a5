/*
 * Weakens explosions linearly with distance: 1 unit away at radius 4 gives 0.75.
 */
#include "game/HitRecords.h"

float ExplosionInfo::DistanceFactorAt(Vector3 point) const {
    return std::max(minForce, (radius - Distance(point, position)) / radius);
}
