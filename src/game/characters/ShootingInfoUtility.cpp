#include "game/characters/ShootingInfoUtility.h"

namespace {
constexpr float G = ShootingInfoUtility::GRAVITY_ACCELERATION;
}

// A shot passes through (x, y) if y = x tan(a) - g x^2 / (2 v^2 cos^2(a)), where x is the horizontal distance
// towards the target.
ShootingInfo ShootingInfoUtility::GetShootingInfoByAngle(Vector3 startPosition, Vector3 targetPosition,
                                                         float angle) {
    constexpr float LEAST_WAY = 1, MARGIN = 5;  // units; degrees from the straight line and from the vertical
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

// The same equation solved for the angle: it is quadratic in tan(a). If the target is out of reach there is
// no solution; the root is then taken as 0, and the shot falls short.
ShootingInfo ShootingInfoUtility::GetShootingInfoByVelocity(Vector3 startPosition, Vector3 targetPosition,
                                                            float maxVelocity) {
    const double x = std::abs(targetPosition.x - startPosition.x), y = targetPosition.y - startPosition.y;
    const double square = double(maxVelocity) * maxVelocity;
    const double root = std::sqrt(std::max(square * square - G * (G * x * x + 2 * y * square), 0.0));
    return {.angle = ToDegrees(float(std::atan2(square - root, G * x))), .velocity = maxVelocity};
}

// With start and target fixed, the height of the shot at the obstacle depends on tan(a) alone, and grows with
// it.
float ShootingInfoUtility::GetLeastAngleAbove(Vector3 startPosition, Vector3 targetPosition,
                                              Vector2 obstacle) {
    const float way = std::abs(targetPosition.x - startPosition.x),
                x = (targetPosition.x < startPosition.x ? -1.f : 1.f) * (obstacle.x - startPosition.x);
    const float share = x / std::max(way, 1.f);
    if (share <= 0 || share >= 1) return -90;  // not between start and target
    const float height = obstacle.y - startPosition.y, drop = targetPosition.y - startPosition.y;
    return ToDegrees(std::atan((height - drop * share * share) / (x * (1 - share))));
}

std::optional<float> ShootingInfoUtility::GetHeightAt(float x, Vector3 startPosition,
                                                      const ShootingInfo& shot) {
    const float way = std::abs(x - startPosition.x),
                angle = ToRadians(x < startPosition.x ? 180 - shot.angle : shot.angle);
    const float speed = std::cos(angle) * shot.velocity;  // horizontal, towards x
    if (speed <= 0) return {};
    const float seconds = way / speed;
    return startPosition.y + std::sin(angle) * shot.velocity * seconds - G / 2 * seconds * seconds;
}

ShootType ShootingInfoUtility::SetShootType(float hittingProbability, float offsetSign) {
    if (hittingProbability >= 0.9f) return ShootType::ShootAtTarget;
    return offsetSign > 0 ? ShootType::Overshoot : ShootType::Undershoot;
}
