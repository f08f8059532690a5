#include "game/HitRecords.h"

float ExplosionInfo::ReachAt(Vector3 point) const {
    return std::max(minForce, (radius - Distance(point, position)) / radius);
}
