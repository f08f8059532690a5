#pragma once
// How a fighter comes down, from the moment in which his body falls until he has rested and gets up.

#include "engine/core/Routine.h"
#include "game/characters/Tumble.h"

class CharacterBase;
struct Contact;

class Fall {
public:
    explicit Fall(CharacterBase& fighter) : fighter(fighter) {}

    void Begin();                     // he stood until now, and lets himself fall
    void BeThrown(const Throw& how);  // what has made him fall carries him off, too
    void Step(float deltaTime);       // each physics step
    void RagdollCollideEnter(const Contact& contact);
    void RagdollCollideStay(const Contact& contact);

    void OweGettingUp();  // as soon as he has rested; whoever is dead stays down
    bool IsGettingUpOwed() const { return lying.IsRunning(); }
    void ForgetGettingUp() { lying.Stop(); }

    bool IsTouchingGround() const { return timeAboveGround == 0; }  // in this very step

    float restoreVelocityRoot = 1.5f;  // a setting of the blueprint: at rest below this speed

private:
    Routine LieAndRise();
    void LieOn();
    void SwerveFromComrades(float deltaTime);
    void ComeDown();
    void LandOnTrunk(Vector3 place, float speed);
    float Floor() const;  // below him

    CharacterBase& fighter;
    Tumble tumble;
    RoutineHandle lying;
    bool isAboveGround = false;
    bool isTrunkDown = false;  // he has come down, not only a hand of his
    float seconds = 0;         // since the blow; LieOn sets it back
    float timeAboveGround = 0;
    double lastLanding = 0;  // game seconds
};
