/*
 * Lets the base class break the victim, then stages a shot at goal with what is left of him. Play
 * hands the boots, the ball and the goal from one step to the next: StandBoots supplies the boots,
 * Kick swings the first of them, and Score sends the head into the goal. The sign in `side`
 * mirrors places and turns, so the scene works in both directions. If a stagehand comes, he
 * replaces everything after the breaking.
 */
#include "engine/tween/Tween.h"
#include "game/fatalities/Breaking.h"

// Only the victim's boots are left standing, with his head in front of them like a ball. They have always
// dreamt of this: they score a goal.
class FatalityBurningBall : public FatalityBreak {
    FIELDS(FatalityBurningBall, FatalityBreak, boneSystems, goalBlueprint)
protected:
    Routine Play(CollisionInfo hit) override {
        constexpr float GOAL = 400, VIEW_HEIGHT = 340, BALL = 165, NECK = 14, READY = 0.35f, ROLLS = 0.35f;
        co_await FatalityBreak::Play(hit);
        if (TryCallStagehand()) {
            co_await Seconds(LIES_STILL);
            co_return co_await PlayStagehand(hit);
        }
        const float side = -FlightSide(hit);  // the side that the boots point to: 1 right, -1 left
        const std::vector<Ref<RigidBody>> boots = StandBoots(side);
        Ref<SceneObject> goal = LeaveProp(goalBlueprint, Floor(side * GOAL), side < 0);
        Unfold(goal);
        // Centres the view between the ball at 165 and the goal at 400, that is at 282.5.
        Frame(VIEW_HEIGHT, side * (GOAL + BALL) / 2);
        // The head must be taken before KeepOnly reduces the body to the shins.
        Ref<SceneObject> ball = TakeHead();
        KeepOnly({"shin_l", "shin_r"});
        Light(ball);
        // Height of the head's pivot above the floor, at least 14: a ChinHeight of 10 gives 14.
        // Score uses it again for the landing in the goal.
        const float chin = ball ? std::max(NECK, ChinHeight(ball)) : 0;
        co_await Toss(ball, Floor(side * BALL) + Vector3(0, chin, 0), BALL, -side, ROLLS);
        co_await Seconds(READY);
        if (boots.empty() || !ball || !goal) co_return EndSoon();
        co_await Kick(boots.front());
        co_await Score(ball, chin, goal, side);
        for (const Ref<RigidBody>& boot : boots) {
            StartRoutine(JumpForJoy(boot));
            co_await Seconds(READY / 2);
        }
        co_await Seconds(READY);
        EndSoon();
    }
    void BreakFirst(const CollisionInfo& hit) override {
        // A hit on the head breaks just the head; a hit elsewhere breaks the whole list and opens
        // the body.
        if (HitBone(hit) == Head()) return BreakAndBurn(Head());
        for (std::string_view limb : HEAD_AND_LIMBS) BreakAndBurn(Bone(limb));
        Gore(Body());
    }

private:
    void BreakAndBurn(const Ref<BoneFollower>& bone) {
        Break(bone);
        // A bone gets the systems set up under its own name, and a null bone gets none.
        for (const BoneParticleSystem& system : boneSystems)
            if (bone && system.boneName == bone->BoneName()) AddBoneEffects({system});
    }
    // Stands his boots up, a step away from the rest of him.
    std::vector<Ref<RigidBody>> StandBoots(float side) {
        constexpr float AHEAD = 130, KNEE = 44, APART = 40,
                        LARGE = 1.7f;  // scale: small ones are hard to see
        for (const char* shin : {"shin_l", "shin_r"}) BreakSelfJoint(BodyOf(Bone(shin)));
        Victim().StartDefaultAnimation();  // in this pose his feet are flat
        std::vector<Ref<RigidBody>> boots = LeaveBoots();
        for (const Ref<RigidBody>& boot : boots) {
            Resize(boot->Name(), LARGE);
            const float ahead = boot == boots.front() ? AHEAD - APART : AHEAD + APART;
            // Scaling about the knee pushes the sole down by 44 * 0.7 = 30.8 units, so the boot is
            // raised by as much. With side 1 the boots stand at 90 and 170.
            boot->Object().SetPosition({Floor(side * ahead).x, boot->Position().y + KNEE * (LARGE - 1), 0});
        }
        return boots;
    }
    Routine Kick(Ref<RigidBody> boot) {
        constexpr float UPRIGHT = -90, BACK = -140, FORWARD = -20, SWINGS = 0.3f, KICKS = 0.09f;
        Ref<SceneObject> leg = &boot->Object();
        co_await Turn(leg, BACK, SWINGS);
        co_await Turn(leg, FORWARD, KICKS, Ease::InQuad);
        Sounds::PlayAudioWithKey("burning_ball_ground_hit");
        // Not awaited, so the ball leaves at the moment of impact. The swing back takes 0.3
        // seconds, less than the ball's flight of 0.4, so the boot is upright again before it
        // jumps.
        StartRoutine(Turn(leg, UPRIGHT, SWINGS));
    }
    Routine Score(Ref<SceneObject> ball, float chin, Ref<SceneObject> goal, float side) {
        constexpr float FLIGHT = 0.4f, ARC = 110, DEPTH = 56, NET = 6, BULGE = 0.2f, WIDER = 0.2f;
        co_await Toss(ball, goal->Position() + Vector3(side * DEPTH, chin + NET, 0), ARC, -2 * side, FLIGHT);
        Sounds::PlayAudioWithKey("weapon_hit_soft");
        Sounds::PlayAudioWithKey("crowd_glee");
        Shake(0.2f, 8);
        Effect("effects/Party", goal->Position() + Vector3(0, 4 * DEPTH, 0));
        const Vector3 size = goal->LocalScale();
        Tween::Run(goal, BULGE, [goal, size](float t) {
            // Half a sine wave: the width factor goes from 1 to 1.2 at t = 0.5 and back to 1, so
            // the goal ends at its old size.
            goal->SetLocalScale(size * Vector3(1 + WIDER * std::sin(PI * t), 1, 1));
        });
    }
    Routine JumpForJoy(Ref<RigidBody> boot) {
        constexpr float JUMPS = 0.34f, HIGH = 95;
        // Every jump is reckoned from this one stored place, so the boot doesn't drift.
        const Vector3 place = boot->Position();
        for (int jump = 0; jump < 6; ++jump) {
            Tween::Run(boot, JUMPS, [=](float t) {
                boot->Object().SetPosition(place + Vector3(0, HIGH * std::sin(PI * t), 0));
            }).SetEase(Ease::Linear);
            co_await Seconds(JUMPS);
            Sounds::Play("weapon_ground_soft", {.volume = 0.4f, .place = place});
        }
    }

    std::vector<BoneParticleSystem> boneSystems;
    Ref<SceneObject> goalBlueprint;
};
REGISTER(FatalityBurningBall)
