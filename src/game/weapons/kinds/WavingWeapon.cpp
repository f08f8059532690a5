#include "game/weapons/kinds/WavingWeapon.h"

UNNAMED(WavingWeapon)

void WavingWeapon::Shoot() {
    WeaponGeneral::Shoot();
    currentAngle = startAngle;
}

// The wave can lead far in one step, so the way there is swept.
void WavingWeapon::UpdateNonPhysicalWeapon(float deltaTime) {
    if (!isFlying) return;
    AdvanceOnPath(deltaTime);
    currentAngle += PI * waveFrequency * deltaTime;

    const Vector3 heading = Normalized(velocity), aside(-heading.y, heading.x, 0);
    const Vector3 from = Position();
    const Vector3 way = previousPosition + aside * waveAmplitude * std::sin(currentAngle) - from;
    std::optional<CastHit> hit;
    if (isCollideEnabled) hit = CachedRigidbody()->Sweep(Flat(way), Length(Flat(way)));
    if (isRotateFromDirection) Object().LookAlong(way);
    if (hit) {
        constexpr float GAP = 1;  // the physics is not to find the same contact once more
        MoveTo(from + Normalized(way) * std::max(hit->distance - GAP, 0.f));
        if (Strike(Colliders().front(), hit->collider, hit->point)) {
            if (isFlying && !isPhysical) TumbleDown();
            return;
        }
    }
    MoveTo(from + way);
}
