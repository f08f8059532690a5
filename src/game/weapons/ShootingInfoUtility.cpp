#include "game/weapons/ShootingInfoUtility.h"

namespace {
constexpr float G = ShootingInfoUtility::GRAVITY_ACCELERATION;
}

// A shot passes (x, y) when y = x tan(a) - g x^2 / (2 v^2 cos^2(a)), x being the way towards the target.
ShootingInfo ShootingInfoUtility::GetShootingInfoByAngle(Vector3 startPosition, Vector3 targetPosition,
                                                         float angle) {
    constexpr float LEAST_WAY = 1, MARGIN = 5;  // degrees from the straight line and from the vertical
    const float way = targetPosition.x - startPosition.x, height = targetPosition.y - startPosition.y;
    const float x = std::max(std::abs(way), LEAST_WAY);
    const float straight = ToDegrees(std::atan2(height, x));

    float forward = AngleBetween(0, way < 0 ? 180 - angle : angle);
    const float lowest = straight + MARGIN, highest = 90 - MARGIN;
    const float reaching = lowest < highest ? std::clamp(forward, lowest, highest) : (straight + 90) / 2;
    if (reaching != forward) {
        forward = reaching;
        angle = way < 0 ? 180 - reaching : reaching;
    }
    const float cosine = std::cos(ToRadians(forward));
    const float drop = x * std::tan(ToRadians(forward)) - height;
    return {.angle = angle, .velocity = x / cosine * std::sqrt(G / (2 * drop))};
}

// The same for the angle: a quadratic equation in tan(a). Without a solution its middle reaches farthest.
ShootingInfo ShootingInfoUtility::GetShootingInfoByVelocity(Vector3 startPosition, Vector3 targetPosition,
                                                            float maxVelocity) {
    const double x = std::abs(targetPosition.x - startPosition.x), y = targetPosition.y - startPosition.y;
    const double square = double(maxVelocity) * maxVelocity;
    const double root = std::sqrt(std::max(square * square - G * (G * x * x + 2 * y * square), 0.0));
    return {.angle = ToDegrees(float(std::atan2(square - root, G * x))), .velocity = maxVelocity};
}

ShootType ShootingInfoUtility::SetShootType(float hittingProbability, float offsetSign) {
    if (hittingProbability >= 0.9f) return ShootType::ShootAtTarget;
    return offsetSign > 0 ? ShootType::Overshoot : ShootType::Undershoot;
}
