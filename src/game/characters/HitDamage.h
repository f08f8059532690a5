#pragma once
// "Why did this hit cost 42?" What a hit costs is the product of a few factors. They stand in a row in
// DamageFactors, and the event "Hit" of a run tells each.

#include <utility>
#include <vector>

struct CollisionInfo;

std::vector<std::pair<const char*, float>> DamageFactors(const CollisionInfo& hit);
float DamageOf(const CollisionInfo& hit);  // their product
