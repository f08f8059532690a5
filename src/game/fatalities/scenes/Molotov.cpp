/*
 * Continues the inherited fire scene with two heaps of ash and a bucket. Play clears the flames,
 * sets down the first heap and waits for Pour, which brings the bucket, tips it and sets off the
 * explosions. Only then does the second heap appear, at the spot where the last explosion went
 * off. Both heaps are handled as Pictures whose lids and pupils are moved by part name.
 */
#include "game/fatalities/Elements.h"
#include "game/weapons/EmittedObject.h"

// The victim burns to a heap of ash. A fire bucket comes to help, with the wrong liquid in it, and explodes.
// Now there are two heaps.
class FatalityMolotov : public FatalityFire {
    FIELDS(FatalityMolotov, FatalityFire, ashBlueprint, bucketBlueprint, colleagueBlueprint, fireBlueprint)
protected:
    Routine Play(CollisionInfo hit) override {
        constexpr float HEIGHT = 330, CLOSER = 270, CLEARS = 0.4f, BLINKS = 0.14f;
        const float side = -FlightSide(hit);
        co_await FatalityFire::Play(hit);
        for (const Ref<EmittedObject>& flame : Stage()->GetAllBelow<EmittedObject>()) flame->RemoveObject();
        Ref<Picture> ash = BringHeap(ashBlueprint, Floor());
        Frame(HEIGHT, side * BESIDE / 2);
        if (!ash) co_return;
        ash->MovePart("pupils", {side * LOOK, 0});
        // The embers burn on through the whole of Pour and go out after the explosions.
        Ref<SceneObject> embers = Own(Effect(fireBlueprint, nullptr, Floor()));
        co_await Pour(side);
        if (embers) embers->SetActive(false);
        Ref<Picture> colleague = BringHeap(colleagueBlueprint, Floor(side * BESIDE));
        ash->ShowPart("lids", true);
        if (!colleague) co_return;
        colleague->ShowPart("lids", true);
        Frame(CLOSER, side * BESIDE / 2);
        co_await Seconds(CLEARS);
        // The lids have been shut since the explosion. They open, shut and open again, 0.14 s
        // each, with a puff at each change, so the heaps blink together and end with open eyes.
        for (const bool isBlink : {false, true, false}) {
            for (const Ref<Picture>& heap : {ash, colleague}) heap->ShowPart("lids", isBlink);
            Sounds::Play("balloon_puff", {.pitch = 2.2f});
            co_await Seconds(BLINKS);
        }
        ash->MovePart("pupils", {side * LOOK, 0});
        colleague->MovePart("pupils", {-side * LOOK, 0});
        EndSoon();
    }

private:
    static constexpr float LOOK = 4, BESIDE = 165;  // units that pupils move; units between the heaps

    // Returns the heap's Picture and not the object, because Play works on its parts. The result
    // is empty if there is no prop, so test it before use.
    Ref<Picture> BringHeap(const Ref<SceneObject>& blueprint, Vector3 place) {
        Ref<SceneObject> heap = LeaveProp(blueprint, place);
        Unfold(heap);
        return heap ? heap->Get<Picture>() : Ref<Picture>();
    }
    // The bucket hops up to the ash and empties itself over it. Everything explodes, bucket included.
    Routine Pour(float side) {
        constexpr float OFFSCREEN = 500, STOPS = 0.15f, HIGH = 130, NEAR = 95, POURS = 0.2f, TIP = 118,
                        LOW = 30, BURNS = 0.35f;
        Ref<SceneObject> bucket = BringProp(bucketBlueprint, Floor(side * OFFSCREEN), side > 0);
        if (!bucket) co_return;
        // Starting 500 units out, the bucket hops 335 and stops 165 from the ash, at the place of
        // the later second heap. From there it swings up to 95 units aside and 130 high.
        co_await Hop(bucket, OFFSCREEN - BESIDE, "weapon_ground_metal");
        co_await MoveTo(bucket, Floor(side * NEAR) + Vector3(0, HIGH, 0), STOPS, Ease::OutQuad);
        co_await Turn(bucket, side * TIP, POURS);
        bucket->Get<Picture>()->ShowPart("water", false);
        Sounds::PlayAudioWithKey("water_splash");
        Effect("effects/Splash", Floor(side * NEAR / 2) + Vector3(0, HIGH / 2, 0));
        co_await Seconds(POURS);
        Sounds::PlayAudioWithKey("fire_start");
        Sounds::PlayAudioWithKey("rocket_explosion");
        Shake(BURNS, 14);
        // The explosions go off at 0, 82.5 and 165 units towards the bucket's side: on the ash,
        // halfway, and where the second heap will stand.
        for (const float aside : {0.f, side * BESIDE / 2, side * BESIDE})
            Effect("effects/ExplosionFire", Floor(aside) + Vector3(0, LOW, 0));
        co_await Seconds(BURNS);
        // Hidden only after BURNS, so the bucket goes while the explosions play, not before them.
        // Without a bucket, Pour returns early and Play still brings the second heap.
        bucket->SetActive(false);
    }

    Ref<SceneObject> ashBlueprint, bucketBlueprint, colleagueBlueprint;
    AssetLink fireBlueprint;
};
REGISTER(FatalityMolotov)
