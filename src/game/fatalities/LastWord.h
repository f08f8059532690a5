#pragma once
// He has lost what was hit, has noticed it and has fainted. All seems over. Then the thing that was thrown
// has the last word, or somebody who comes for it.

#include "game/fatalities/Breaking.h"

class FatalityLastWord : public FatalityBreak {
    FIELDS(FatalityLastWord, FatalityBreak, thing, height, fallsAtOnce)
protected:
    Routine Play(CollisionInfo blow) override {
        away = Towards(blow);
        isOffHisFeet = fallsAtOnce;
        StartRoutine(StickInGround(ThrownIn(blow)));
        After(ROLLS, [this] {  // the round ones would roll out of the picture
            if (Ref<RigidBody> trunk = BodyOf(Body())) trunk->SetDrag(BRAKE, 0);
        });
        co_await FatalityBreak::Play(blow);
        co_await Seconds(FALLS);
        co_await ComeToRest(HEAVY);
        if (IsOldJoke()) co_return co_await StagehandsWord(blow);
        Frame(height, Remains());
        co_await LastWord(blow);
        Curtain();
    }
    virtual Routine LastWord(CollisionInfo blow) = 0;
    // What was thrown. If that has burst or rolled away, another one like it lies there.
    Ref<SceneObject> Thing(const CollisionInfo& blow) {
        constexpr float ASIDE = 150, HEIGHT = 20;
        Ref<SceneObject> found = TakeOver(blow);
        return found ? found : Leave(thing, Remains() + Vector3(-away * ASIDE, HEIGHT, 0), away < 0);
    }

    float away = 1;  // from whoever has thrown

private:
    // What goes through him would go through the stage, too.
    Routine StickInGround(Ref<WeaponGeneral> thrown);

    static constexpr float FALLS = 0.3f, HEAVY = 0.45f;  // seconds; so long the heaviest slide
    static constexpr float ROLLS = 0.5f, BRAKE = 5;

    Ref<SceneObject> thing;
    float height = 300;        // that the picture must reach
    bool fallsAtOnce = false;  // without a moment to notice it
};
