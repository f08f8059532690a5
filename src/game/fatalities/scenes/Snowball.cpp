/*
 * Plays the scene as a single chain of awaited steps, so each move begins where the last one
 * ended. The sign from FlightSide mirrors it all: the snowman enters on one side, his own head on
 * the other. Without a snowman, the scene stops early.
 */
#include "game/fatalities/FatalityBase.h"
#include "sound/Sounds.h"

// The snowball was a snowman's head. The rest of the snowman comes for it, but can't see, and takes the
// victim's head.
class FatalitySnowman : public FatalityBase {
    FIELDS(FatalitySnowman, FatalityBase, boneSystems, snowmanBlueprint, headBlueprint)
protected:
    Routine Play(CollisionInfo hit) override {
        constexpr float VIEW_HEIGHT = 360, SHIVERS = 0.4f, OFFSCREEN = 640, BESIDE = 145, FEELS = 0.25f,
                        FLIES = 0.4f, ARC = 90, QUIET = 0.25f, ROLLS = 0.7f, RADIUS = 34, LEAPS = 0.4f,
                        STARES = 0.4f, NEAR = 300;
        static constexpr Vector3 NECK{0, 108, 0};
        // With side 1, the snowman starts at x -640 and the late head at +640.
        const float side = FlightSide(hit);
        BeginScene(VIEW_HEIGHT);
        Sounds::PlayAudioWithKey("frozen_spear_fatality_start_1");
        AddBoneEffects(boneSystems);
        co_await Seconds(SHIVERS);
        Pose("face_default");
        Stiffen();
        // Kept before the head is taken, because the late head lands here.
        const Vector3 neck = Head()->Position();
        Ref<SceneObject> snowman = LeaveProp(snowmanBlueprint, Floor(-side * OFFSCREEN), side < 0);
        if (!snowman) co_return;
        // Hops 640 - 145 = 495 units, which leaves him 145 beside the victim.
        co_await Hop(snowman, OFFSCREEN - BESIDE);
        co_await Seconds(FEELS);
        Ref<SceneObject> head = TakeHead();
        Sounds::PlayAudioWithKey("fatality_pop");
        Cheer();
        // NECK is in the snowman's own space: converted here for the flight, used as it is by
        // Wear, so the head is worn where it lands.
        co_await Toss(head, snowman->PointToWorld(NECK), ARC, 0, FLIES);
        Sounds::PlayAudioWithKey("weapon_ground_soft");
        Wear(snowman, head, NECK, 1);
        co_await Seconds(QUIET);

        // The snowman's own head comes too late, and takes the free place on the victim's neck.
        Ref<SceneObject> late =
            LeaveProp(headBlueprint, Floor(side * OFFSCREEN) + Vector3(0, RADIUS, 0), side > 0);
        co_await Toss(late, Floor(side * BESIDE) + Vector3(0, RADIUS, 0), 0, side * 2, ROLLS);
        co_await Seconds(FEELS);
        // Raised by its radius, so it rests on the neck instead of sinking in.
        co_await Toss(late, neck + Vector3(0, RADIUS, 0), ARC, 0, LEAPS);
        Sounds::PlayAudioWithKey("weapon_ground_soft");
        EndSoon();
        co_await Seconds(STARES);
        // Started, not awaited: Play returns while he still hops.
        StartRoutine(HopIntoView(snowman, NEAR));
    }

private:
    std::vector<BoneParticleSystem> boneSystems;
    Ref<SceneObject> snowmanBlueprint, headBlueprint;
};
REGISTER(FatalitySnowman)
