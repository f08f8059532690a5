#pragma once
// Aims that hit, under the gravity of the duel. Every answer can be flown, also towards a target out of
// reach.

#include "game/HitRecords.h"

struct ShootingInfoUtility {
    static constexpr float GRAVITY_ACCELERATION = -Physics::GRAVITY;

    // The speed for an angle (degrees; beyond 90 it goes to the left).
    static ShootingInfo GetShootingInfoByAngle(Vector3 startPosition, Vector3 targetPosition, float angle);
    // The lower angle for a speed, measured towards the target, whichever side it is on.
    static ShootingInfo GetShootingInfoByVelocity(Vector3 startPosition, Vector3 targetPosition,
                                                  float maxVelocity);
    // The lowest angle for a way to the target that passes above an obstacle. Towards the target, as above.
    static float GetLeastAngleAbove(Vector3 startPosition, Vector3 targetPosition, Vector2 obstacle);
    // How high a shot is where it passes a place; nothing when it flies the other way.
    static std::optional<float> GetHeightAt(float x, Vector3 startPosition, const ShootingInfo& shot);
    // The target was moved by an offset of that sign because of that chance.
    static ShootType SetShootType(float hittingProbability, float offsetSign);
};
