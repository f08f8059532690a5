#include "game/fatalities/FatalityBase.h"
#include "sound/Sounds.h"

// The snowball was a snowman's head. The rest of him comes for it, can't see that he takes the victim's, and
// is happy with it.
class FatalitySnowman : public FatalityBase {
    FIELDS(FatalitySnowman, FatalityBase, boneSystems, snowmanBlueprint, headBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float PICTURE = 360, SHIVERS = 0.4f, WINGS = 640, BESIDE = 145, FEELS = 0.25f, FLIES = 0.4f,
                        ARC = 90, QUIET = 0.25f, ROLLS = 0.7f, SIZE = 34, LEAP = 0.4f, STARES = 0.4f,
                        NEAR = 300;
        static constexpr Vector3 NECK{0, 108, 0};
        const float side = Towards(blow);
        Present(PICTURE);
        Sounds::PlayAudioWithKey("frozen_spear_fatality_start_1");
        Cover(boneSystems);
        co_await Seconds(SHIVERS);
        Pose("face_default");
        Stiffen();
        const Vector3 neck = Head()->Position();
        Ref<SceneObject> snowman = Leave(snowmanBlueprint, Floor(-side * WINGS), side < 0);
        if (!snowman) co_return;
        co_await Hop(snowman, WINGS - BESIDE);
        co_await Seconds(FEELS);
        Ref<SceneObject> head = TakeHead();
        Sounds::PlayAudioWithKey("fatality_pop");
        Cheer();
        co_await Toss(head, snowman->PointToWorld(NECK), ARC, 0, FLIES);
        Sounds::PlayAudioWithKey("weapon_ground_soft");
        Wear(snowman, head, NECK, 1);
        co_await Seconds(QUIET);

        // The snowman's own head comes too late, and takes the free place on the victim's neck.
        Ref<SceneObject> late = Leave(headBlueprint, Floor(side * WINGS) + Vector3(0, SIZE, 0), side > 0);
        co_await Toss(late, Floor(side * BESIDE) + Vector3(0, SIZE, 0), 0, side * 2, ROLLS);
        co_await Seconds(FEELS);
        co_await Toss(late, neck + Vector3(0, SIZE, 0), ARC, 0, LEAP);
        Sounds::PlayAudioWithKey("weapon_ground_soft");
        Curtain();
        co_await Seconds(STARES);
        StartRoutine(HopToStar(snowman, NEAR));
    }

private:
    std::vector<BoneParticleSystem> boneSystems;
    Ref<SceneObject> snowmanBlueprint, headBlueprint;
};
REGISTER(FatalitySnowman)
