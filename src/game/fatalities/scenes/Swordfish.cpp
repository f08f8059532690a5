/*
 * Hangs the victim upside down from a post, stands the fish beside him and takes two photographs.
 * Play runs these steps in order, while Dangle and Weigh only start tweens and return, so he
 * swings and the needle moves during the rest of the scene.
 */
#include "engine/tween/Tween.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/Sounds.h"

// What a catch! The swordfish hangs the victim up, and has itself photographed with him.
class FatalitySwordfish : public FatalityBase {
    FIELDS(FatalitySwordfish, FatalityBase, postBlueprint)
protected:
    Routine Play(CollisionInfo hit) override {
        constexpr float HEIGHT = 500, STUCK = 0.5f, HANGS_UP = 0.4f, HOOK = 276, SIZE = 2.4f, BESIDE = 190,
                        UPRIGHT = 84, TALL = 45, ARC = 160, JUMPS = 0.45f, POSES = 0.45f;
        const float side = FlightSide(hit);
        BeginScene(HEIGHT);
        co_await Seconds(STUCK);
        Ref<SceneObject> post = LeaveProp(postBlueprint, Floor(), side < 0);
        Ref<SceneObject> fish = TakeWeapon(hit, SIZE);
        co_await Drop(post, WOOD);
        // He is hung up by the feet, like any catch.
        Pose("scare");
        Sounds::PlayAudioWithKey("chain_drop");
        Ref<SceneObject> catchOfTheDay = &Victim().Object();
        // Turned and lifted in the same time, so he arrives at the hook already head down.
        StartRoutine(Turn(catchOfTheDay, 180, HANGS_UP));
        co_await MoveTo(catchOfTheDay, Floor() + Vector3(0, HOOK, 0), HANGS_UP);
        Cheer();
        Dangle(catchOfTheDay);
        Weigh(post);
        // Mirrors the angle about the vertical, 84 degrees on the right and 96 on the left, so the
        // fish leans slightly outwards on both sides.
        const float turn = TurnsTo(fish, side < 0 ? 180 - UPRIGHT : UPRIGHT);
        co_await Toss(fish, Floor(side * BESIDE) + Vector3(0, TALL, 0), ARC, turn, JUMPS);
        Sounds::PlayAudioWithKey("weapon_ground_wet");
        co_await Seconds(POSES);
        for (const char* face : {"face_scream", "face_ko"}) {
            Effect("effects/CameraFlash", Floor(side * BESIDE / 2) + Vector3(0, HOOK / 2, 0));
            Sounds::PlayAudioWithKey("ability_card_turn");
            Pose(face);
            co_await Seconds(POSES);
        }
        EndSoon();
    }

private:
    // Swings about 180 degrees, between 173 and 187, because he hangs head down. It must not start
    // before the turn in Play is done, as both set his angle.
    static void Dangle(const Ref<SceneObject>& who) {
        constexpr float LEAN = 7, SECONDS = 0.55f;
        Tween::To(
            who, SECONDS, [who](float angle) { who->SetLocalAngle(angle); }, 180 - LEAN, 180 + LEAN)
            .SetEase(Ease::InOutSine)
            .Loops(10, true);
    }
    static void Weigh(const Ref<SceneObject>& post) {
        constexpr float HEAVY = -215, SECONDS = 1;
        if (!post) return;
        Tween::Run(post, SECONDS, [art = post->Get<Picture>()](float t) {
            // The elastic easing carries the needle past HEAVY before it settles there.
            art->TurnPart("needle", HEAVY * t);
        }).SetEase(Ease::OutElastic);
    }
    Ref<SceneObject> postBlueprint;
};
REGISTER(FatalitySwordfish)
