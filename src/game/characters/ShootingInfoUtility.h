#pragma once
// Computes aims that hit a target under the game's gravity. The result is a valid aim even if the target is
// out of reach.

#include "game/HitRecords.h"

struct ShootingInfoUtility {
    static constexpr float GRAVITY_ACCELERATION = -Physics::GRAVITY;

    // Finds the speed for an angle in degrees (above 90 it points left). Corrects an angle that can't reach
    // the target.
    static ShootingInfo GetShootingInfoByAngle(Vector3 startPosition, Vector3 targetPosition, float angle);
    // Finds the lower of the two angles for a speed. The angle is measured from the horizontal towards the
    // target, even if the target is on the left.
    static ShootingInfo GetShootingInfoByVelocity(Vector3 startPosition, Vector3 targetPosition,
                                                  float maxVelocity);
    // Returns the lowest angle at which a shot at the target passes above an obstacle, measured in the same
    // way.
    static float GetLeastAngleAbove(Vector3 startPosition, Vector3 targetPosition, Vector2 obstacle);
    // Returns the height of a shot at that x; empty if it flies the other way.
    static std::optional<float> GetHeightAt(float x, Vector3 startPosition, const ShootingInfo& shot);
    // Returns whether a shot with that chance to hit goes at the target. If not, `offsetSign` says whether it
    // goes above or below.
    static ShootType SetShootType(float hittingProbability, float offsetSign);
};
