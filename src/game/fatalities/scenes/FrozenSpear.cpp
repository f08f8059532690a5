#include "game/fatalities/Elements.h"

// He makes a fine statue. Then comes the first pigeon.
class FatalityStatue : public FatalityFreeze {
    FIELDS(FatalityStatue, FatalityFreeze, pigeonBlueprint, droppingBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        StartRoutine(Perch(Towards(blow)));
        co_await FatalityFreeze::Play(blow);
        Curtain();
    }

private:
    // It does what pigeons do to statues. That is too much for this one.
    Routine Perch(float side) {
        constexpr float FROZEN = 2.5f, WINGS = 620, HEIGHT = 236, ARRIVES = 0.9f, SITS = 0.3f, BELOW_IT = 4,
                        FOREHEAD = 80, FALLS = 0.3f, SCARED = 0.36f, UP = 330, LEAVES = 0.9f;
        co_await Seconds(FROZEN);
        const Vector3 top = Floor() + Vector3(0, HEIGHT, 0);
        Ref<SceneObject> pigeon =
            Bring(pigeonBlueprint, top + Vector3(side * WINGS, HEIGHT / 2, 0), side > 0);
        if (!pigeon) co_return;
        co_await MoveTo(pigeon, top, ARRIVES, Ease::OutSine);
        Ref<Skeleton> wings = pigeon->GetBelow<Skeleton>();
        wings->speed = 0;
        AudioManager::PlayAudioWithKey("button");
        co_await Seconds(SITS);
        Ref<SceneObject> dropping = Bring(droppingBlueprint, top - Vector3(0, BELOW_IT, 0));
        co_await MoveTo(dropping, top - Vector3(0, FOREHEAD, 0), FALLS, Ease::InQuad);
        AudioManager::PlayAudioWithKey("weapon_hit_wet");
        co_await Seconds(SCARED);
        if (dropping) dropping->SetActive(false);
        wings->speed = 1;
        co_await MoveTo(pigeon, top + Vector3(-side * WINGS, UP, 0), LEAVES, Ease::InQuad);
    }
    Ref<SceneObject> pigeonBlueprint, droppingBlueprint;
};
REGISTER(FatalityStatue)
