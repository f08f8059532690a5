#pragma once
// Scenes in which the victim loses the part that was hit, notices it and faints. When all seems over, the
// thrown weapon or a guest performs a final gag.

#include "game/fatalities/Breaking.h"

class FatalityLastWord : public FatalityBreak {
    FIELDS(FatalityLastWord, FatalityBreak, thing, height, fallsAtOnce)
protected:
    Routine Play(CollisionInfo hit) override {
        away = FlightSide(hit);
        isOffHisFeet = fallsAtOnce;
        StartRoutine(StickInGround(WeaponOf(hit)));
        After(ROLLS, [this] {  // brakes round fighters, who would roll out of view
            if (Ref<RigidBody> trunk = BodyOf(Body())) trunk->SetDrag(BRAKE, 0);
        });
        co_await FatalityBreak::Play(hit);
        co_await Seconds(FALLS);
        co_await ComeToRest(SLIDES);
        if (TryCallStagehand()) co_return co_await PlayStagehand(hit);
        Frame(height, Remains());
        co_await LastWord(hit);
        EndSoon();
    }
    virtual Routine LastWord(CollisionInfo hit) = 0;
    // The thrown weapon as a prop. If it has burst or rolled away, another one like it lies beside the
    // victim.
    Ref<SceneObject> WeaponProp(const CollisionInfo& hit) {
        constexpr float ASIDE = 150, HEIGHT = 20;
        Ref<SceneObject> found = TakeWeapon(hit);
        return found ? found : LeaveProp(thing, Remains() + Vector3(-away * ASIDE, HEIGHT, 0), away < 0);
    }

    float away = 1;  // direction away from the thrower: 1 or -1

private:
    // Stops the weapon when it is partly in the ground: one that goes through the victim would go on through
    // the ground as well.
    Routine StickInGround(Ref<WeaponGeneral> thrown);

    static constexpr float FALLS = 0.3f, SLIDES = 0.45f;  // seconds; SLIDES: longest wait until he lies still
    static constexpr float ROLLS = 0.5f, BRAKE = 5;

    Ref<SceneObject> thing;
    float height = 300;        // units above the ground that the camera shows
    bool fallsAtOnce = false;  // if true, the victim doesn't stand for a moment to notice the wound
};
