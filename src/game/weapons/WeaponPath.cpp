// Prediction of a weapon's trajectory.

#include "game/characters/ShootingInfoUtility.h"
#include "game/weapons/WeaponGeneral.h"

namespace {
constexpr float GRAVITY = ShootingInfoUtility::GRAVITY_ACCELERATION;
}

// Negative for a throw aimed downwards, whose peak would lie before its start.
float WeaponGeneral::GetTimeForTrajectoryPeak() const {
    return startVelocity * std::sin(ToRadians(emissionAngle)) / GRAVITY;
}

float WeaponGeneral::GetPositionXForTime(float time, float startPositionX) const {
    return startPositionX + startVelocity * std::cos(ToRadians(emissionAngle)) * time;
}

float WeaponGeneral::GetPositionYForTime(float time, float startPositionY) const {
    return startPositionY + startVelocity * std::sin(ToRadians(emissionAngle)) * time -
           GRAVITY / 2 * time * time;
}

std::optional<WeaponGeneral::Solutions> WeaponGeneral::GetTimeToPositionY(float startPositionY,
                                                                          float targetPositionY) const {
    // Start height plus rise minus fall equals target height, brought to the form a·t² + b·t + c =
    // 0.
    return GetSolutions(-GRAVITY / 2, startVelocity * std::sin(ToRadians(emissionAngle)),
                        startPositionY - targetPositionY);
}

// Nothing is returned if the height is never reached. a must not be 0.
std::optional<WeaponGeneral::Solutions> WeaponGeneral::GetSolutions(float a, float b, float c) {
    const float discriminant = b * b - 4 * a * c;
    if (discriminant < 0) return {};
    const float root = std::sqrt(discriminant);
    // With a = -1, b = 4, c = -3 the root is 2 and the times are 1 and 3: on the way up, then
    // down.
    return Solutions{(root - b) / (2 * a), (-b - root) / (2 * a)};
}

float WeaponGeneral::GetMinPositiveValue(const Solutions& values) {
    // Remains the result if no value is positive, so callers must take it as "never". Zero, the
    // moment of the start, doesn't count either.
    float least = std::numeric_limits<float>::max();
    for (float value : values)
        if (value > 0) least = std::min(least, value);
    return least;
}
