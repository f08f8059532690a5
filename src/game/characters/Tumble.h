#pragma once
// The way of a struck body through the air. However it is thrown, it turns so that it comes down flat: on its
// back, on its face, or after a somersault.

#include "game/HitRecords.h"

class SkeletonRagdoll;

// How a body is thrown: as a speed, a turn in radians a second, and when it turns.
struct Throw {
    Vector3 velocity{0};
    float spin = 0;
    float lateness = 1;      // 1: evenly; above that it flies upright for a while, and tips over then
    std::string pulledLimb;  // goes ahead of the rest, as what sticks in it drags it
};

// What a blow or a burst does to a body of so much lightness.
Throw ThrowOf(const CollisionInfo& blow, float lightness, bool isToTheLeft);
Throw ThrowOf(const ExplosionInfo& burst, Vector3 body, float reached, float lightness, bool isToTheLeft);

class Tumble {
public:
    void Begin(const SkeletonRagdoll& ragdoll, const Throw& how, float ground);
    // Each physics step, also of who falls without a blow. True: he lies on his trunk.
    bool Step(const SkeletonRagdoll& ragdoll, float ground, bool isTouching, float deltaTime);
    void TurnOver(const SkeletonRagdoll& ragdoll, float ground);  // who was thrown up without a blow
    void End(const SkeletonRagdoll& ragdoll);                     // where he has come down he stays
    // Where he comes down if nothing turns him aside, and how soon.
    static float LandingPlace(const SkeletonRagdoll& ragdoll, float ground);
    static float SecondsUntilLanding(const SkeletonRagdoll& ragdoll, float ground);

private:
    void PlanTurn(float spin, float seconds);
    void Row(const SkeletonRagdoll& ragdoll, float spin) const;

    bool isThrown = false, isOverHead = false;
    float turn = 0, turned = 0;  // degrees, in all and up to now
    float tilt = 0, lateness = 1, seconds = 0;
    float rested = 0, touched = 0;  // seconds
    std::string pulledLimb;
    Vector3 pull{0};
};
