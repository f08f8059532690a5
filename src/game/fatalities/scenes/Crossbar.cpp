// The shooter jumps to the victim, strikes him up into the air, and cuts him to pieces. He doesn't fall apart
// before he is shown the red card. The rest is sport.

#include "game/characters/SkeletonRagdoll.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

class FatalityCrossbarArrow : public FatalityBase {
    FIELDS(FatalityCrossbarArrow, FatalityBase, delayBeforeStart, breakUpDelay, throwUpDirection,
           smokeEffectBlueprint, slashEffectBlueprint, hookBlueprint, goalBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float HANGING_SPEED = 10, CAMERA_HEIGHT = 520, BRISK = 1.9f, UP = 90, SKY = 700,
                        LEAVES = 0.5f;
        Present(CAMERA_HEIGHT);
        Actor().SkeletonAnimation()->speed = BRISK;
        co_await Seconds(delayBeforeStart);
        Actor().Object().SetPosition(Victim().Position());
        const Cues cues = {{"Fatallity_Down", [this] { ThrowUp(); }}};
        co_await Act(Actor().SkeletonAnimation(), "fatality_appear", cues);
        Ref<RigidBody> root = Victim().RootRigidBody();
        co_await Until([&root] { return root->Velocity().y < HANGING_SPEED; });
        Freeze(FreezeAxes::X | FreezeAxes::Y | FreezeAxes::Rotation);
        Ref<SceneObject> hook = Bring(hookBlueprint, Head()->Position());  // somebody up there holds him
        if (hook) hook->SetAngle(UP);
        Actor().Object().SetPosition(Victim().Position());
        co_await Act(Actor().SkeletonAnimation(), "fatality", {{"Fatallity_Sword_Hit", [this] { Slash(); }}});
        co_await Seconds(breakUpDelay);
        Freeze(FreezeAxes::None);
        Burst();
        if (hook) StartRoutine(MoveTo(hook, hook->Position() + Vector3(0, SKY, 0), LEAVES, Ease::InQuad));
        Gore(Head());
        Gore(Body());
        Wound();
        Shake(0.5f, 12);
        Actor().PlayWinAnimation();
        co_await Kick(blow);
    }

private:
    // The whole house sees it go in. Then it says: tock.
    Routine Kick(CollisionInfo blow) {
        constexpr float FALLS = 1.1f, SKY = 760, DROP = 0.45f, HEIGHT = 430, FEET = 95, GOAL = 290, BAR = 172,
                        AIMS = 0.6f, ARC = 60, FLIES = 0.4f, LEAN = 4, BACK = 0.55f, GROANS = 0.4f,
                        SIZE = 1.2f;
        co_await Seconds(FALLS);
        if (IsOldJoke()) co_return co_await StagehandsWord(blow);
        Ref<SceneObject> ball = TakeHead();
        KeepOnly({"arm_l", "arm_r", "thigh_l", "thigh_r"});
        const float side = Victim().IsFlipped() ? 1 : -1;
        Ref<SceneObject> goal = Leave(goalBlueprint, Floor(side * GOAL), side < 0);
        if (!ball || !goal) co_return;
        Frame(HEIGHT, side * GOAL / 2);
        Unfold(goal);
        Light(ball);
        ball->SetLocalScale(Vector3(SIZE));
        ball->SetPosition(Floor(side * FEET) + Vector3(0, SKY, 0));
        co_await MoveTo(ball, Floor(side * FEET), DROP, Ease::InQuad);
        AudioManager::PlayAudioWithKey("burning_ball_ground_hit");
        co_await Seconds(AIMS);
        AudioManager::PlayAudioWithKey("weapon_hit_soft");
        co_await Toss(ball, goal->Position() + Vector3(0, BAR, 0), ARC, -side, FLIES);
        AudioManager::PlayAudioWithKey("weapon_ground_metal");
        Effect(AssetLink("effects/HitSmall"), nullptr, goal->Position() + Vector3(0, BAR, 0));
        Shake(0.25f, 9);
        StartRoutine(Turn(goal, -side * LEAN, FLIES / 2));
        co_await Toss(ball, Floor(side * FEET), BAR, side, BACK);
        AudioManager::PlayAudioWithKey("burning_ball_ground_hit");
        AudioManager::PlayAudioWithKey("lose");
        co_await Seconds(GROANS);
        Curtain();
    }
    void ThrowUp() {
        Effect(smokeEffectBlueprint, &Object(), Victim().Position());
        Victim().ApplyCharacterRagdoll(false);
        Hurl(throwUpDirection);
    }
    void Slash() {
        Effect(slashEffectBlueprint, nullptr, Body()->Position());
        Effect(AssetLink("effects/Hit"), nullptr, Body()->Position());
        AudioManager::PlayAudioWithKey("axe_brutality_collision");
        Shake(0.15f, 6);
    }
    void Freeze(FreezeAxes axes) {
        for (const Ref<RigidBody>& part : Manager().CharacterRagdoll()->GetRigidbodyArray())
            if (part) part->SetFrozen(axes);
    }

    float delayBeforeStart = 0, breakUpDelay = 0;
    Vector3 throwUpDirection{0};
    AssetLink smokeEffectBlueprint, slashEffectBlueprint;
    Ref<SceneObject> hookBlueprint, goalBlueprint;
};
REGISTER(FatalityCrossbarArrow)
