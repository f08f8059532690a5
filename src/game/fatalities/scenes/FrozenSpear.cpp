#include "game/fatalities/Elements.h"

// He makes a fine statue. Then comes the first pigeon.
class FatalityStatue : public FatalityFreeze {
    FIELDS(FatalityStatue, FatalityFreeze, pigeonBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        StartRoutine(Perch(Towards(blow)));
        co_await FatalityFreeze::Play(blow);
        Curtain();
    }

private:
    // It touches him as lightly as a pigeon can, and looks at what it has done.
    Routine Perch(float side) {
        constexpr float FROZEN = 2.5f, WINGS = 620, HEIGHT = 236, ARRIVES = 1.2f, SITS = 0.5f, SCARED = 0.3f,
                        UP = 330, LEAVES = 0.9f;
        co_await Seconds(FROZEN);
        const Vector3 top = Floor() + Vector3(0, HEIGHT, 0);
        Ref<SceneObject> pigeon =
            Bring(pigeonBlueprint, top + Vector3(side * WINGS, HEIGHT / 2, 0), side > 0);
        if (!pigeon) co_return;
        co_await MoveTo(pigeon, top, ARRIVES, Ease::OutSine);
        Ref<Skeleton> wings = pigeon->GetBelow<Skeleton>();
        wings->speed = 0;
        AudioManager::PlayAudioWithKey("button");
        co_await Seconds(SITS + SCARED);
        wings->speed = 1;
        co_await MoveTo(pigeon, top + Vector3(-side * WINGS, UP, 0), LEAVES, Ease::InQuad);
    }
    Ref<SceneObject> pigeonBlueprint;
};
REGISTER(FatalityStatue)
