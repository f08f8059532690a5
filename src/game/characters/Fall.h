#pragma once
// A fighter's fall: from the start of the ragdoll until he has lain for a moment and gets up.

#include "engine/core/Routine.h"
#include "game/characters/Tumble.h"

class CharacterBase;
struct Contact;

class Fall {
public:
    explicit Fall(CharacterBase& fighter) : fighter(fighter) {}

    void Begin();                     // starts a fall; BeThrown can add a throw
    void BeThrown(const Throw& how);  // adds the throw by a hit or an explosion
    void Step(float deltaTime);       // each physics step
    void RagdollCollideEnter(const Contact& contact);
    void RagdollCollideStay(const Contact& contact);

    void ScheduleGettingUp();  // after a short rest; the dead stay down
    bool IsGettingUpScheduled() const { return gettingUp.IsRunning(); }
    void CancelGettingUp() { gettingUp.Stop(); }

    bool IsTouchingGround() const { return timeAboveGround == 0; }  // in this very step

    float restoreVelocityRoot = 1.5f;  // blueprint setting: at rest below this speed, in units per second

private:
    Routine LieAndRise();
    void ExtendRest();
    void SwerveFromComrades(float deltaTime);
    void Land();
    void PlayImpact(Vector3 place, float speed);
    float Floor() const;  // height of the ground below the fighter

    CharacterBase& fighter;
    Tumble tumble;
    RoutineHandle gettingUp;
    bool isAboveGround = false;
    bool isTrunkDown = false;  // the trunk has landed, not just a hand
    float seconds = 0;         // since the fall began; ExtendRest sets it back
    float timeAboveGround = 0;
    double lastLanding = 0;  // game seconds
};
