#include "game/fatalities/Elements.h"
#include "game/weapons/EmittedObject.h"

// He has danced until he was a heap of ash. The fire brigade has come as fast as it could, and covers him up.
// That wasn't wise.
class FatalityMolotov : public FatalityFire {
    FIELDS(FatalityMolotov, FatalityFire, ashBlueprint, bucketBlueprint, fireBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float LOOKS_ABOUT = 0.25f, HEIGHT = 330;
        const float side = -Towards(blow);
        co_await FatalityFire::Play(blow);
        for (const Ref<EmittedObject>& flame : Manager().GetLevel()->Object().GetAllBelow<EmittedObject>())
            flame->RemoveObject();
        Ref<SceneObject> heap = Leave(ashBlueprint, Floor());
        Unfold(heap);
        Frame(HEIGHT);
        if (!heap) co_return;
        ash = heap->Get<Picture>();
        for (float way : {-1.f, 1.f}) {
            co_await Seconds(LOOKS_ABOUT);
            ash->MovePart("pupils", {way * LOOK, 0});
        }
        co_await Quench(side);
        co_await CoverUp(side);
        Curtain();
    }

private:
    static constexpr float LOOK = 4, OVER = 92;  // how far its pupils go; how high the bucket is over it

    Routine Quench(float side) {
        constexpr float WINGS = 640, BESIDE = 150, STOPS = 0.25f, LIFTS = 150, POURS = 0.3f, TIP = 128,
                        WET = 0.3f;
        bucket = Leave(bucketBlueprint, Floor(side * WINGS), side > 0);
        if (!bucket) co_return;
        ash->MovePart("pupils", {side * LOOK, 0});
        AudioManager::PlayAudioWithKey("turtle_shell_ground_roll1");
        co_await Hop(bucket, WINGS - BESIDE);
        co_await Seconds(STOPS);
        ash->MovePart("pupils", {side * LOOK, LOOK});
        co_await MoveTo(bucket, Floor(side * OVER) + Vector3(0, LIFTS, 0), STOPS, Ease::OutQuad);
        co_await Turn(bucket, side * TIP, POURS);
        bucket->Get<Picture>()->ShowPart("water", false);
        AudioManager::PlayAudioWithKey("water_splash");
        for (const float aside : {-OVER / 2, 0.f, OVER / 2})
            Effect("effects/Splash", Floor(aside) + Vector3(0, OVER / 2, 0));
        Effect("effects/Smoulder", Floor());
        ash->ShowPart("lids", true);
        co_await Seconds(WET);
        ash->ShowPart("lids", false);
        ash->MovePart("pupils", {side * LOOK, LOOK});
        co_await Seconds(WET);
    }
    // Nobody needs to see that.
    Routine CoverUp(float side) {
        constexpr float HIDES = 0.35f, SAFE = 0.5f, HOT = 0.5f;
        if (!bucket) co_return;
        StartRoutine(Turn(bucket, side * 180, HIDES));
        co_await MoveTo(bucket, Floor() + Vector3(0, OVER, 0), HIDES, Ease::InQuad);
        AudioManager::PlayAudioWithKey("weapon_hit_metal");
        Shake(0.15f, 6);
        co_await Seconds(SAFE);
        AudioManager::PlayAudioWithKey("fire_start");
        Effect(fireBlueprint, bucket, Floor() + Vector3(0, OVER, 0));
        StartRoutine(Tremble());
        co_await Seconds(HOT);
    }
    Routine Tremble() {
        constexpr float LEAN = 4, SECONDS = 0.07f;
        for (float lean = LEAN;; lean = -lean) co_await Turn(bucket, 180 + lean, SECONDS);
    }

    Ref<SceneObject> ashBlueprint, bucketBlueprint, bucket;
    Ref<Picture> ash;
    AssetLink fireBlueprint;
};
REGISTER(FatalityMolotov)
