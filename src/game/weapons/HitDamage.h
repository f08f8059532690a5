#pragma once
// "Why did this hit cost 42?" What a hit costs is the product of a few factors. They stand in a row in
// DamageFactors, and the event "Hit" of a run tells each.

#include <utility>
#include <vector>

struct CollisionInfo;

// What the one who strikes brings along.
struct HitDamage {
    float part = 0;  // 25 for every blow at full speed, unless a stage says otherwise; or a burst, or a flame
    float share = 1;  // of it that this weapon deals: "damagePercent" in numbers/weapons.json
    float speed = 1;  // of the weapon's greatest
    float trick = 1;  // critical blows cost more, freezing ones and ricochets less
    float reach = 1;  // how much of a burst gets as far as here
};

std::vector<std::pair<const char*, float>> DamageFactors(const CollisionInfo& hit);
float DamageOf(const CollisionInfo& hit);  // their product
