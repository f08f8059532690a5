#include "engine/tween/Tween.h"
#include "game/fatalities/Breaking.h"

// What burns of him can't lie still: one part after the other flies into the goal, the head last.
class FatalityBurningBall : public FatalityBreak {
    FIELDS(FatalityBurningBall, FatalityBreak, boneSystems, goalBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float AWAY = 300, PICTURE = 420, BETWEEN = 0.34f, READY = 0.6f;
        co_await FatalityBreak::Play(blow);
        const float side = Towards(blow);
        Ref<SceneObject> goal = Leave(goalBlueprint, Floor(side * AWAY), side < 0);
        Unfold(goal);
        Frame(PICTURE, side * AWAY / 2);
        co_await Seconds(READY);
        for (const char* part : {"arm_l", "thigh_r", "arm_r", "head"}) {
            StartRoutine(Shoot(part, goal, side));
            co_await Seconds(BETWEEN);
        }
        co_await Seconds(READY);
        Curtain();
    }
    void BreakFirst(const CollisionInfo&) override {
        for (const char* limb : {"head", "arm_l", "arm_r", "thigh_l", "thigh_r"})
            Burn(Manager().GetUtilityBone(limb));
        Gore(Body());
    }

private:
    void Burn(const Ref<BoneFollower>& bone) {
        Break(bone);
        for (const BoneParticleSystem& system : boneSystems)
            if (bone && system.boneName == bone->BoneName()) Cover({system});
    }
    Routine Shoot(std::string part, Ref<SceneObject> goal, float side) {
        constexpr float FLIGHT = 0.32f, ARC = 90, DEPTH = 62, HEIGHT = 58, BULGE = 0.16f;
        Ref<RigidBody> ball = BodyOf(Manager().GetUtilityBone(part));
        if (!ball || !goal) co_return;
        AudioManager::PlayAudioWithKey("weapon_hit_soft");
        ball->SetKinematic(true);
        const Vector3 from = ball->Position(), to = goal->Position() + Vector3(side * DEPTH, HEIGHT, 0);
        Tween::Run(ball, FLIGHT, [=](float t) {
            ball->Object().SetPosition(from + (to - from) * t + Vector3(0, ARC * std::sin(PI * t), 0));
            ball->Object().SetAngle(-side * 720 * t);
        }).SetEase(Ease::Linear);
        co_await Seconds(FLIGHT);
        AudioManager::PlayAudioWithKey("crowd_glee");
        Shake(0.15f, 5);
        Tween::Run(goal, BULGE, [goal](float t) {
            goal->SetLocalScale({std::copysign(1 + 0.16f * std::sin(PI * t), goal->LocalScale().x), 1, 1});
        });
        ball->SetKinematic(false);
        ball->SetVelocity({side * 30, 0, 0});
    }

    std::vector<BoneParticleSystem> boneSystems;
    Ref<SceneObject> goalBlueprint;
};
REGISTER(FatalityBurningBall)
