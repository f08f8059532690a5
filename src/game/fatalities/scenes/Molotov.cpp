#include "game/fatalities/Elements.h"
#include "game/weapons/EmittedObject.h"

// He has danced until he was a heap of ash. The fire brigade has come as fast as it could, and covers him up.
// That wasn't wise.
class FatalityMolotov : public FatalityFire {
    FIELDS(FatalityMolotov, FatalityFire, ashBlueprint, bucketBlueprint, fireBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float LOOKS_ABOUT = 0.3f, LOOK = 4, HEIGHT = 330, WINGS = 640, BESIDE = 150, STOPS = 0.25f,
                        OVER = 92, LIFTS = 150, POURS = 0.3f, TIP = 128, WET = 0.35f, HIDES = 0.35f,
                        SAFE = 0.7f, HOT = 0.9f;
        const float side = -Towards(blow);
        co_await FatalityFire::Play(blow);
        for (const Ref<EmittedObject>& flame : Manager().GetLevel()->Object().GetAllBelow<EmittedObject>())
            flame->RemoveObject();
        Ref<SceneObject> heap = Leave(ashBlueprint, Floor());
        Unfold(heap);
        Frame(HEIGHT);
        if (!heap) co_return;
        Ref<Picture> ash = heap->Get<Picture>();
        for (float way : {-1.f, 1.f}) {
            co_await Seconds(LOOKS_ABOUT);
            ash->MovePart("pupils", {way * LOOK, 0});
        }
        Ref<SceneObject> bucket = Leave(bucketBlueprint, Floor(side * WINGS), side > 0);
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
        // Well. Nobody needs to see that.
        StartRoutine(Turn(bucket, side * 180, HIDES));
        co_await MoveTo(bucket, Floor() + Vector3(0, OVER, 0), HIDES, Ease::InQuad);
        AudioManager::PlayAudioWithKey("weapon_hit_metal");
        Shake(0.15f, 6);
        co_await Seconds(SAFE);
        AudioManager::PlayAudioWithKey("fire_start");
        Effect(fireBlueprint, bucket, Floor() + Vector3(0, OVER, 0));
        StartRoutine(Tremble(bucket));
        co_await Seconds(HOT);
        Curtain();
    }

private:
    Routine Tremble(Ref<SceneObject> bucket) {
        constexpr float LEAN = 4, SECONDS = 0.07f;
        for (float lean = LEAN;; lean = -lean) co_await Turn(bucket, 180 + lean, SECONDS);
    }
    Ref<SceneObject> ashBlueprint, bucketBlueprint;
    AssetLink fireBlueprint;
};
REGISTER(FatalityMolotov)
