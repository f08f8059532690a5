/*
 * Moves a weapon along its trajectory and shifts it sideways by a sine whose phase starts anew at
 * each shot.
 */
#include "game/weapons/kinds/WavingWeapon.h"

DEFINE_FIELDS(WavingWeapon)

void WavingWeapon::Shoot() {
    WeaponGeneral::Shoot();
    currentAngle = startAngle;
}

void WavingWeapon::UpdateNonPhysicalWeapon(float deltaTime) {
    if (!isFlying) return;
    const Vector3 next = AdvanceOnPath(deltaTime);  // without the waves
    // A waveFrequency of 2 adds 2 * PI per second, which is one full wave.
    currentAngle += PI * waveFrequency * deltaTime;

    // The heading turned left by 90 degrees: (1, 0) gives (0, 1).
    const Vector3 heading = Normalized(velocity), aside(-heading.y, heading.x, 0),
                  place = next + aside * waveAmplitude * std::sin(currentAngle);
    if (isRotateFromDirection) Object().LookAlong(place - Position());
    MoveTo(place);
}
