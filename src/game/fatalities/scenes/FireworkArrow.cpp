/*
 * AnimateBoots sends each boot through Fizz and then LiftOff, and waits for both before it turns
 * to the next. The head follows by the same two steps, but changes its face while it fizzes. The
 * field jet links the steps: Fizz sets it and LiftOff folds it up, so two parts must not fizz at
 * once. DropBurntHat closes the scene.
 */
#include "game/fatalities/Explode.h"
#include "sound/Sounds.h"

// The victim's boots take off like rockets, one after the other, and burst into stars. His head enjoys the
// show, until its own fuse fizzes.
class FatalityFireworkArrow : public FatalityExplode {
    FIELDS(FatalityFireworkArrow, FatalityExplode, jetBlueprint, starsBlueprint)
protected:
    Routine AnimateBoots(CollisionInfo, std::vector<Ref<RigidBody>> boots) override {
        constexpr float WAITS = 0.4f, FALLS = 0.35f, SKY = 500, ASIDE = 150, FIZZES = 0.35f, LOOKS = 0.25f,
                        STARES = 0.6f, LARGE = 2.1f, HEIGHT = 300;
        co_await Seconds(WAITS);
        KeepOnly({"shin_l", "shin_r", "head"});
        Frame(SKY);
        for (std::size_t i = 0; i < boots.size(); ++i) {
            Resize(boots[i]->Name(), LARGE);
            const Vector3 place = boots[i]->Position();
            // The first boot goes to -150 and a later one to 150. Each is raised by 44 * 1.1 =
            // 48.4, to make up for its larger size.
            boots[i]->Object().SetPosition({Floor(i ? ASIDE : -ASIDE).x, place.y + KNEE * (LARGE - 1), 0});
        }
        Ref<RigidBody> head = BodyOf(Head());
        if (!head) co_return;
        // Kinematic, the head is no longer pulled by gravity, and stays where the moves below put
        // it.
        head->SetKinematic(true);
        Resize(head->Name(), LARGE - 0.6f);
        head->Object().SetAngle(Victim().IsFlipped() ? 180 : 0);
        Pose("face_default");
        head->Object().SetPosition(Floor() + Vector3(0, SKY, 0));
        co_await MoveTo(&head->Object(), Floor() + Vector3(0, NECK, 0), FALLS, Ease::InQuad);
        Sounds::PlayAudioWithKey("weapon_ground_soft");
        co_await Seconds(LOOKS);
        for (const Ref<RigidBody>& boot : boots) {
            co_await Fizz(boot, FIZZES);
            co_await LiftOff(boot, HEIGHT, 1.3f);
        }
        // This Fizz runs in the background so that the face can change meanwhile. The two waits,
        // 0.25 and 0.35, add up to its 0.6 seconds, and LiftOff follows.
        StartRoutine(Fizz(head, STARES));
        co_await Seconds(LOOKS);
        Pose("face_scream");
        co_await Seconds(STARES - LOOKS);
        co_await LiftOff(head, HEIGHT + NECK, 2.4f);
        Effect("effects/Party", Floor() + Vector3(0, HEIGHT, 0));
        EndSoon();
        co_await DropBurntHat(TakeFace());
    }

private:
    static constexpr float KNEE = 44, NECK = 6;

    // His burnt hat floats down again.
    Routine DropBurntHat(Ref<SceneObject> hat) {
        constexpr float SKY = 420, SINKS = 0.9f, WIDE = 60, LEAN = 20;
        if (!hat) co_return;
        const float low = ChinHeight(hat);
        hat->SetAngle(0);
        hat->SetPosition(Floor() + Vector3(0, SKY, 0));
        Effect(AssetLink("effects/Smoulder"), hat, hat->Position());
        co_await FloatDown(hat, Floor() + Vector3(0, low, 0), {WIDE, LEAN, 1}, SINKS);
    }

    Routine Fizz(Ref<RigidBody> part, float seconds) {
        constexpr float TREMBLE = 4, BETWEEN = 0.03f;
        PlayLoop("arrow_firework_idle");
        jet = Own(Effect(jetBlueprint, &part->Object(), part->Position()));
        const Vector3 place = part->Position();
        // Only whole rounds of 0.06 seconds are played: 0.35 seconds become six rounds, or 0.36.
        // Each round ends with offset 0, so the part is back in its place when LiftOff reads its
        // position.
        for (float passed = 0; passed < seconds; passed += 2 * BETWEEN)
            for (float way : {TREMBLE, 0.f}) {
                part->Object().SetPosition(place + Vector3(way, 0, 0));
                co_await Seconds(BETWEEN);
            }
    }
    Routine LiftOff(Ref<RigidBody> part, float height, float size) {
        constexpr float SECONDS = 0.5f;
        Sounds::StopAudioWithKey("arrow_firework_idle", 0);
        Sounds::PlayAudioWithKey("rocket_shoot");
        // The top is worked out before the part moves, so the stars burst exactly where the flight
        // ends.
        const Vector3 top = part->Position() + Vector3(0, height, 0);
        co_await MoveTo(&part->Object(), top, SECONDS, Ease::InQuad);
        if (jet) FoldUp(jet);
        if (Ref<SceneObject> stars = Effect(starsBlueprint, nullptr, top))
            stars->SetLocalScale(Vector3(size));
        Sounds::PlayAudioWithKey("arrow_firework_main_explosion");
        // The shake grows with the stars: 7.8 for a boot and 14.4 for the head.
        Shake(0.2f, 6 * size);
        Resize(part->Name(), 0);
    }
    AssetLink jetBlueprint, starsBlueprint;
    Ref<SceneObject> jet;
};
REGISTER(FatalityFireworkArrow)
