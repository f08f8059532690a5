#pragma once
// The damage of a hit is the product of the few factors in DamageFactors. The event "Hit" (option --events)
// lists them, too.

#include <utility>
#include <vector>

struct CollisionInfo;

std::vector<std::pair<const char*, float>> DamageFactors(const CollisionInfo& hit);
float DamageOf(const CollisionInfo& hit);  // their product
