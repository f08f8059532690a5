#include "engine/tween/Tween.h"
#include "game/fatalities/Elements.h"

// He makes a fine statue, and would hold for ever. But there are pigeons.
class FatalityStatue : public FatalityFreeze {
    FIELDS(FatalityStatue, FatalityFreeze, pigeonBlueprint, featherBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        StartRoutine(Perch(Towards(blow)));
        co_await FatalityFreeze::Play(blow);
        Curtain();
    }

private:
    // It sits down, light as it is, and he holds. It loses a feather.
    Routine Perch(float side) {
        constexpr float FROZEN = 1.7f, WINGS = 620, HEIGHT = 224, ARRIVES = 0.8f, SITS = 0.25f, SINKS = 0.9f,
                        NOSE = 90, BEFORE_HIM = 20, WIDE = 34, LEAN = 24, HOLDS = 0.55f, HANGS = 0.6f,
                        UP = 330, LEAVES = 0.9f;
        co_await Seconds(FROZEN);
        const Vector3 top = Floor() + Vector3(0, HEIGHT, 0),
                      nose = top + Vector3(side * BEFORE_HIM, -NOSE, 0);
        Ref<SceneObject> pigeon =
            Bring(pigeonBlueprint, top + Vector3(side * WINGS, HEIGHT / 2, 0), side > 0);
        if (!pigeon) co_return;
        co_await MoveTo(pigeon, top, ARRIVES, Ease::OutSine);
        Ref<Skeleton> wings = pigeon->GetBelow<Skeleton>();
        wings->speed = 0;
        AudioManager::PlayAudioWithKey("button");
        co_await Seconds(SITS);
        Ref<SceneObject> feather = Bring(featherBlueprint, top);
        if (!feather) co_return;
        Tween::Run(feather, SINKS, [=](float t) {
            const float sway = std::sin(4 * PI * t) * (1 - t);
            feather->SetPosition(top + (nose - top) * t + Vector3(WIDE * sway, 0, 0));
            feather->SetAngle(LEAN * sway);
        }).SetEase(Ease::Linear);
        co_await Seconds(SINKS + HOLDS);
        // What had it been sitting on?
        StartRoutine(MoveTo(feather, Floor(), HANGS, Ease::InSine));
        co_await Seconds(HANGS);
        wings->speed = 1;
        co_await MoveTo(pigeon, top + Vector3(-side * WINGS, UP, 0), LEAVES, Ease::InQuad);
    }
    Ref<SceneObject> pigeonBlueprint, featherBlueprint;
};
REGISTER(FatalityStatue)
