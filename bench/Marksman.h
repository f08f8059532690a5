#pragma once
// How people aim, for those who play in their stead.

#include <algorithm>

#include "engine/core/Random.h"
#include "game/characters/Character.h"
#include "game/characters/ShootingInfoUtility.h"
#include "game/match/Level.h"
#include "game/weapons/WeaponGeneral.h"

// Scatters by 1 around 0, like the errors of people.
inline float Scatter(RandomSource& chance = Random()) {
    return chance.Number(-1, 1) + chance.Number(-1, 1) + chance.Number(-1, 1);
}

// At full pull, where only the angle is to be found; above cover with less. Degrees from the right, whichever
// way.
inline ShootingInfo AimOverCover(const Level& match, const Character& shooter, Vector3 end) {
    constexpr float SPARE = 8;  // degrees
    const Ref<WeaponGeneral> weapon = match.ActiveWeapon();
    const Vector3 start = shooter.WeaponReleasePosition(weapon->LaunchType());
    const auto towards = [&](float above) { return end.x < start.x ? 180 - above : above; };
    ShootingInfo straight = ShootingInfoUtility::GetShootingInfoByVelocity(start, end, weapon->MaxSpeed());
    float least = -90;
    for (const Rect& cover : match.Cover(false))
        for (float x : {cover.min.x, cover.max.x})
            least = std::max(least, ShootingInfoUtility::GetLeastAngleAbove(start, end, {x, cover.max.y}));
    if (straight.angle < least)
        return ShootingInfoUtility::GetShootingInfoByAngle(start, end, towards(least + SPARE));
    straight.angle = towards(straight.angle);
    return straight;
}
