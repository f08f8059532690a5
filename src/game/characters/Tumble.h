#pragma once
// Controls how a ragdoll turns in the air, so that it always lands flat: on its back, on its face, or after a
// somersault.

#include "game/HitRecords.h"

class SkeletonRagdoll;

// How a body is thrown: velocity, spin in radians per second, and when it turns.
struct Throw {
    Vector3 velocity{0};
    float spin = 0;
    float lateness = 1;      // 1: turns evenly; above 1: flies upright at first, and tips over later
    std::string pulledLimb;  // bone that a weapon stuck in it pulls ahead; empty if none
};

// Return the throw that a hit or an explosion causes. `lightness` is 1 for a normal build, and less for heavy
// fighters. `reached` is the explosion's strength at the body, as a fraction.
Throw ThrowOf(const CollisionInfo& hit, float lightness, bool isToTheLeft);
Throw ThrowOf(const ExplosionInfo& burst, Vector3 body, float reached, float lightness, bool isToTheLeft);

class Tumble {
public:
    void Begin(const SkeletonRagdoll& ragdoll, const Throw& how, float ground);
    // Called each physics step, also for a fall without a throw. Returns true when the fighter lies on the
    // ground.
    bool Step(const SkeletonRagdoll& ragdoll, float ground, bool isTouching, float deltaTime);
    // Starts a somersault if the body flies upwards without a throw.
    void TurnOver(const SkeletonRagdoll& ragdoll, float ground);
    void End(const SkeletonRagdoll& ragdoll);  // stops all turning after the landing
    // Where and when the body lands, if nothing else changes its flight.
    static float LandingX(const SkeletonRagdoll& ragdoll, float ground);
    static float SecondsUntilLanding(const SkeletonRagdoll& ragdoll, float ground);

private:
    void PlanTurn(float spin, float seconds);
    void SwingLimbs(const SkeletonRagdoll& ragdoll, float spin) const;

    bool isThrown = false, isOverHead = false;
    float turn = 0, turned = 0;  // degrees: planned, and done so far
    float tilt = 0, lateness = 1, seconds = 0;
    float rested = 0, touched = 0;  // seconds at rest, and on the ground
    std::string pulledLimb;
    Vector3 pull{0};
};
