// The shooter jumps to the victim, strikes him up into the air, and out of his skin. Then comes the easy
// part.

#include "game/characters/SkeletonRagdoll.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

class FatalityCrossbarArrow : public FatalityBase {
    FIELDS(FatalityCrossbarArrow, FatalityBase, delayBeforeStart, breakUpDelay, throwUpDirection,
           smokeEffectBlueprint, slashEffectBlueprint, goalBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float HANGING_SPEED = 10, CAMERA_HEIGHT = 440, BRISK = 3.2f;
        Present(CAMERA_HEIGHT);
        PutAway(blow);  // she has brought her own
        Actor().SkeletonAnimation()->speed = BRISK;
        co_await Seconds(delayBeforeStart);
        Actor().Object().SetPosition(Victim().Position());  // her clips know where to stand
        const Cues cues = {{"Fatallity_Down", [this] { ThrowUp(); }}};
        co_await Act(Actor().SkeletonAnimation(), "fatality_appear", cues);
        Ref<RigidBody> root = Victim().RootRigidBody();
        co_await Until([&root] { return root->Velocity().y < HANGING_SPEED; });
        Freeze(FreezeAxes::X | FreezeAxes::Y | FreezeAxes::Rotation);
        co_await Act(Actor().SkeletonAnimation(), "fatality", {{"Fatallity_Sword_Hit", [this] { Slash(); }}});
        co_await Seconds(breakUpDelay);
        Freeze(FreezeAxes::None);
        const bool isOld = IsOldJoke();
        Ref<SceneObject> ball = isOld ? Ref<SceneObject>() : TakeHead();
        Burst();
        Wound();
        Shake(0.5f, 12);
        Actor().SkeletonAnimation()->speed = 1;
        Actor().PlayWinAnimation();
        if (isOld) co_return co_await StagehandsWord(blow);
        co_await Shoot(ball, Towards(blow));
        Curtain();
    }

private:
    static constexpr int BEFORE_THE_BALL = 64;

    // It says: tock. But the goal takes pity on her.
    Routine Shoot(Ref<SceneObject> ball, float away) {
        constexpr float HEIGHT = 400, GOAL = 350, BAR = 178, SIZE = 1.2f, HANGS = 0.1f, ARC = 90,
                        FLIES = 0.45f, LEAN = 6, BACK = 0.4f, INSIDE = 95, GROANS = 0.4f, CREAKS = 0.2f,
                        TIPS = 0.3f;
        Ref<SceneObject> goal = Leave(goalBlueprint, Floor(away * GOAL), away < 0);
        if (!ball || !goal) co_return;
        KeepOnly({});
        Frame(HEIGHT, away * GOAL / 2);
        Unfold(goal);
        Light(ball);
        ball->SetLocalScale(Vector3(SIZE));
        const float chin = ChinOf(ball);
        co_await Seconds(HANGS);
        const Vector3 bar = goal->Position() + Vector3(0, BAR, 0);
        co_await Toss(ball, bar, ARC, -away, FLIES);
        AudioManager::PlayAudioWithKey("weapon_ground_metal");
        Effect("effects/HitSmall", bar);
        Shake(0.25f, 9);
        StartRoutine(Turn(goal, -away * LEAN, CREAKS));
        co_await Toss(ball, Floor(away * (GOAL - INSIDE)) + Vector3(0, chin, 0), ARC, away, BACK);
        AudioManager::PlayAudioWithKey("burning_ball_ground_hit");
        AudioManager::PlayAudioWithKey("lose");
        Actor().SkeletonAnimation()->Play(0, "lose", true);
        co_await Seconds(GROANS);
        Renderer::SetOrderBelow(*goal, BEFORE_THE_BALL);
        AudioManager::PlayAudioWithKey("slingshot_fatality_door_creak");
        co_await Turn(goal, away * LEAN, CREAKS);
        co_await Turn(goal, away * 90, TIPS, Ease::InQuad);
        Thud(Floor(away * (GOAL - INSIDE)));
        AudioManager::PlayAudioWithKey("crowd_glee");
        Actor().PlayWinAnimation();
    }
    void ThrowUp() {
        Effect(smokeEffectBlueprint, &Object(), Victim().Position());
        Victim().ApplyCharacterRagdoll(false);
        Hurl(throwUpDirection);
    }
    void Slash() {
        Effect(slashEffectBlueprint, nullptr, Body()->Position());
        Effect("effects/Hit", Body()->Position());
        AudioManager::PlayAudioWithKey("axe_brutality_collision");
        Shake(0.15f, 6);
    }
    void Freeze(FreezeAxes axes) {
        for (const Ref<RigidBody>& part : Bodies()) part->SetFrozen(axes);
    }

    float delayBeforeStart = 0, breakUpDelay = 0;
    Vector3 throwUpDirection{0};
    AssetLink smokeEffectBlueprint, slashEffectBlueprint;
    Ref<SceneObject> goalBlueprint;
};
REGISTER(FatalityCrossbarArrow)
