#include "game/fatalities/Elements.h"

// A pigeon sits down on the frozen victim, as on any statue. One feather touches him, and he shatters. The
// pigeon falls down, freezes, and is plucked by the same feather.
class FatalityStatue : public FatalityFreeze {
    FIELDS(FatalityStatue, FatalityFreeze, pigeonBlueprint, featherBlueprint, coatBlueprint, pluckedBlueprint)
protected:
    Routine Play(CollisionInfo hit) override {
        StartRoutine(Perch(FlightSide(hit)));
        co_await FatalityFreeze::Play(hit);
        co_await DropPigeon();
        EndSoon();
    }

private:
    // The pigeon sits down on him, and the ice holds. Then a feather falls off the pigeon, and touches him.
    Routine Perch(float side) {
        constexpr float FROZEN = 1, OFFSCREEN = 620, HEIGHT = 212, ARRIVES = 0.5f, SITS = 0.1f, SINKS = 0.65f,
                        NOSE = 95, ASIDE = 230, TIP = 105, WIDE = 40, LEAN = 25, LARGE = 1.5f,
                        TOUCHES = 0.15f;
        co_await Seconds(FROZEN);
        const Vector3 top = Floor() + Vector3(0, HEIGHT, 0);
        pigeon = BringProp(pigeonBlueprint, top + Vector3(side * OFFSCREEN, HEIGHT / 2, 0), side > 0);
        if (!pigeon) co_return;
        co_await MoveTo(pigeon, top, ARRIVES, Ease::OutSine);
        pigeon->GetBelow<Skeleton>()->Play(0, "sit", true);
        Sounds::PlayAudioWithKey("button");
        co_await Seconds(SITS);
        feather = LeaveProp(featherBlueprint, top);
        if (!feather) co_return;
        feather->SetLocalScale(feather->LocalScale() * LARGE);
        co_await FloatDown(feather, top - Vector3(side * ASIDE, NOSE, 0), {WIDE, LEAN, 1}, SINKS);
        co_await MoveTo(feather, top - Vector3(side * TIP, NOSE, 0), TOUCHES);
        Sounds::PlayAudioWithKey("weapon_hit_glass");
    }
    // The pigeon notices that it sits on nothing: it falls, and freezes. Then the feather comes down on it,
    // and it loses all the others, too.
    Routine DropPigeon() {
        constexpr float HANGS = 0.4f, FALLS = 0.25f, LEGS = -4, HIGH = 230, SINKS = 0.75f, BACK = 44,
                        WIDE = 50, LEAN = 30, CLOSER = 290, DROPS = 0.5f, ASIDE = 150, LOW = 20, COAT = 1.1f;
        constexpr int INSIDE = 1;
        if (!pigeon || !feather) co_return;
        StartRoutine(MoveTo(feather, Floor() + Vector3(0, HIGH, 0), HANGS + FALLS, Ease::OutQuad));
        co_await Seconds(HANGS);
        Frame(CLOSER);
        Sounds::PlayAudioWithKey("satellite_flying");
        co_await MoveTo(pigeon, Floor() + Vector3(0, LEGS, 0), FALLS, Ease::InQuad);
        Sounds::PlayAudioWithKey("weapon_ground_soft");
        Shake(0.2f, 7);
        Ref<SceneObject> coat = BringProp(coatBlueprint, Floor() + Vector3(0, BACK, 0));
        if (!coat) co_return;
        coat->SetLocalScale({COAT, COAT * 0.7f, 1});
        Renderer::SetOrderRecursively(*pigeon, INSIDE);
        Sounds::PlayAudioWithKey("frozen_spear_fatality_freeze");
        pigeon->GetBelow<Skeleton>()->speed = 0;
        co_await FloatDown(feather, Floor() + Vector3(0, BACK, 0), {WIDE, LEAN, 1.5f}, SINKS);
        Sounds::PlayAudioWithKey("fatality_pop");
        PlayShatterSounds();
        for (const char* burst : {"effects/BirdFeathers", "effects/ExplosionIce"})
            Effect(burst, pigeon->Position() + Vector3(0, BACK, 0));
        pigeon->SetActive(false);
        coat->SetActive(false);
        Light(LeaveProp(pluckedBlueprint, Floor(), pigeon->IsMirrored()));
        StartRoutine(MoveTo(feather, Floor(ASIDE) + Vector3(0, LOW, 0), DROPS, Ease::OutQuad));
    }
    Ref<SceneObject> pigeonBlueprint, featherBlueprint, coatBlueprint, pluckedBlueprint, pigeon, feather;
};
REGISTER(FatalityStatue)
