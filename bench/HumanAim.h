#pragma once
// Simulates how people aim, for SimulatedPlayer and SimulatedThrower.

#include <algorithm>

#include "engine/core/Random.h"
#include "game/characters/Character.h"
#include "game/characters/ShootingInfoUtility.h"
#include "game/match/Level.h"
#include "game/weapons/WeaponGeneral.h"

// A random error as people make it: 0 on average, with a standard deviation of 1.
inline float RandomError(RandomSource& chance = Random()) {
    return chance.Number(-1, 1) + chance.Number(-1, 1) + chance.Number(-1, 1);
}

// Returns angle and speed to hit `end`: at full speed or, if cover is in the way, slower and over it. Angles
// are measured from the right, even for throws to the left.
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
