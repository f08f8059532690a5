#include "engine/tween/Tween.h"
#include "game/fatalities/Elements.h"

// He makes a fine statue, and would hold for ever. But there are pigeons.
class FatalityStatue : public FatalityFreeze {
    FIELDS(FatalityStatue, FatalityFreeze, pigeonBlueprint, featherBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        StartRoutine(Perch(Towards(blow)));
        co_await FatalityFreeze::Play(blow);
        co_await Notice();
        Curtain();
    }

private:
    // It sits down, light as it is, and he holds. It loses a feather.
    Routine Perch(float side) {
        constexpr float FROZEN = 1.7f, WINGS = 620, HEIGHT = 212, ARRIVES = 0.8f, SITS = 0.25f, SINKS = 0.9f,
                        NOSE = 80, BEFORE_HIM = 20, WIDE = 34, LEAN = 24;
        co_await Seconds(FROZEN);
        const Vector3 top = Floor() + Vector3(0, HEIGHT, 0),
                      nose = top + Vector3(side * BEFORE_HIM, -NOSE, 0);
        pigeon = Bring(pigeonBlueprint, top + Vector3(side * WINGS, HEIGHT / 2, 0), side > 0);
        if (!pigeon) co_return;
        co_await MoveTo(pigeon, top, ARRIVES, Ease::OutSine);
        pigeon->GetBelow<Skeleton>()->Play(0, "sit", true);
        AudioManager::PlayAudioWithKey("button");
        co_await Seconds(SITS);
        feather = Bring(featherBlueprint, top);
        if (!feather) co_return;
        co_await Sink(feather, nose, {WIDE, LEAN, 2}, SINKS);
    }
    // What has it been sitting on? It shouldn't have thought about that.
    Routine Notice() {
        constexpr float HANGS = 0.7f, FALLS = 0.3f, LEGS = -4, SINKS = 1.2f, SEEN = 0.5f, ASIDE = 110,
                        CLOSER = 290;
        if (!pigeon || !feather) co_return;
        StartRoutine(MoveTo(feather, Floor(ASIDE), SINKS, Ease::InSine));
        co_await Seconds(HANGS);
        Frame(CLOSER);
        AudioManager::PlayAudioWithKey("satellite_flying");
        co_await MoveTo(pigeon, Floor() + Vector3(0, LEGS, 0), FALLS, Ease::InQuad);
        AudioManager::PlayAudioWithKey("weapon_ground_soft");
        Effect("effects/BirdFeathers", pigeon->Position());
        Shake(0.2f, 7);
        co_await Seconds(SEEN);
    }
    Ref<SceneObject> pigeonBlueprint, featherBlueprint, pigeon, feather;
};
REGISTER(FatalityStatue)
