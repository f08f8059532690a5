/*
 * Plays the kill in two phases. Physics comes first: the leg bones are pinned, the head, arms and
 * body are flung off, and Play waits until the head has dropped back to hip height. After that,
 * code moves the pieces: Flee runs head and legs off along a formula, while CarryTrunk, going on
 * at the same time, brings the arms to the trunk and hands all three to Walk. Both take the same
 * `side`, 1 or -1, for direction and mirroring.
 */
#include "engine/tween/Tween.h"
#include "game/characters/SkeletonRagdoll.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/Sounds.h"

// The grenade blows off everything above the victim's belt. His head lands on the legs, which still stand
// there, and runs away on them. His arms carry the trunk after it.
class FatalityPlasmaGrenade : public FatalityBase {
    FIELDS(FatalityPlasmaGrenade, FatalityBase, explodeCharacterForce)
protected:
    Routine Play(CollisionInfo hit) override {
        constexpr float NECK = 12, LOOKS = 0.4f, HEIGHT = 400;
        const float f = explodeCharacterForce;
        PlayDrum();
        Manager().CharacterRagdoll()->Deactivate();  // stand him up again: the blast has bent his knees
        Pose("death_by_guillotine_pose");
        Manager().CharacterAnimation()->Step(1);
        Victim().ApplyCharacterRagdoll(false);
        // Kinematic bodies ignore forces, so the legs stay upright while the other parts fly.
        for (const char* leg : {"shin_l", "thigh_l", "shin_r", "thigh_r"})
            if (Ref<RigidBody> part = BodyOf(Bone(leg))) part->SetKinematic(true);
        // Read before anything is flung, because the body moves afterwards. The head must fall to
        // this height, and the legs are placed here.
        const Vector3 hips = Body()->Position() + Vector3(0, NECK, 0);
        Fling("head", {0, f, 0});
        for (const std::string part : {"arm", "forearm", "hand"}) {
            Fling(part + "_l", {-f, f, 0});
            Fling(part + "_r", {f, f, 0});
        }
        Fling("body", {-FlightSide(hit) * 0.35f * f, 0.5f * f, 0});  // away from where the legs will run
        Spill();
        Ref<RigidBody> head = BodyOf(Head());
        if (!head) co_return;
        Frame(HEIGHT);
        Light(&Object());  // the spotlight stays here, not on the trunk
        co_await Until([&] { return head->Velocity().y < 0 && head->Position().y < hips.y; });
        if (TryCallStagehand()) {
            // The legs were pinned above and have to be released too, or they would stay standing.
            for (const Ref<RigidBody>& part : Bodies()) part->SetKinematic(false);
            co_await Seconds(LOOKS);
            co_return co_await PlayStagehand(hit);
        }
        Sounds::PlayAudioWithKey("weapon_hit_soft");
        Runner runner{TakeHead(), CutOut("thigh_l"), CutOut("thigh_r")};
        if (runner.head) runner.chinHeight = ChinHeight(runner.head);
        PlaceRunner(runner, hips, 0, FlightSide(hit));
        co_await Seconds(LOOKS);
        StartRoutine(Flee(runner, hips, FlightSide(hit)));
        co_await CarryTrunk(FlightSide(hit));
    }

private:
    struct Runner {
        Ref<SceneObject> head, left, right;
        float chinHeight = 0;  // ChinHeight(head): the legs must be seen below a beard
    };
    // Places head and legs at `hips`. `stride` is how far each leg swings, in degrees.
    void PlaceRunner(const Runner& who, Vector3 hips, float stride, float side) {
        constexpr float CHIN = 26, ASIDE = 8;
        if (who.head) {
            who.head->SetLocalScale({side, 1, 1});
            // A chin height of 40 lifts the head by 14; with 26 or less it stays at hip height.
            who.head->SetPosition(hips + Vector3(0, std::max(0.f, who.chinHeight - CHIN), 0));
        }
        for (const float leg : {-1.f, 1.f}) {
            const Ref<SceneObject>& thigh = leg < 0 ? who.left : who.right;
            if (!thigh) continue;
            thigh->SetLocalScale({side, 1, 1});
            thigh->SetPosition(hips + Vector3(leg * ASIDE, 0, 0));
            // The legs swing in opposite directions: with side 1 and stride 10 they are at -100
            // and -80 degrees.
            thigh->SetLocalAngle(-90 * side + leg * stride);
        }
    }
    // Takes `who` by value because it outlives its caller: it runs for 1.7 s, while CarryTrunk,
    // and Play with it, is done after about 1.25 s.
    Routine Flee(Runner who, Vector3 hips, float side) {
        constexpr float STRIDE = 52, STEPS = 9, WAY = 900, SECONDS = 1.7f, HOP = 14, LOW = 26;
        Victim().PlayVoice("scream");
        Tween::Run(this, SECONDS, [=, this](float t) {
            const float step = PI * STEPS * t;
            // The way grows with t squared, so the runner speeds up. At t = 0.5 he is 225 units
            // along, at full stride and 26 units lower; with his legs together he is 14 units up.
            PlaceRunner(who,
                        hips + Vector3(side * WAY * t * t,
                                       HOP * std::abs(std::cos(step)) - LOW * std::abs(std::sin(step)), 0),
                        STRIDE * std::sin(step), side);
        }).SetEase(Ease::Linear);
        co_await Seconds(SECONDS);
    }
    Routine CarryTrunk(float side) {
        constexpr float NOTICES = 0.15f, WAY = 330, APART = 62, SIZE = 1.25f, LOW = 20, HIGH = 120,
                        LIFT = 0.25f, SEEN = 0.2f, COME = 0.65f;
        co_await Seconds(NOTICES);
        const Vector3 place = FloorAt(Body()->Position().x);
        Ref<SceneObject> trunk = CutOut("body", true);
        if (!trunk) co_return EndSoon();
        trunk->SetPosition(place + Vector3(0, LOW, 0));
        trunk->SetLocalScale({side * SIZE, SIZE, 1});
        trunk->SetLocalAngle(-side * 90);
        std::vector<Ref<SceneObject>> bearers;
        for (const char* name : {"arm_l", "arm_r"}) {
            Ref<SceneObject> arm = CutOut(name);
            if (!arm) continue;
            // Counts the arms found so far: the first starts 330 units behind the trunk, the
            // second 268. If one is missing, the other takes the first place.
            arm->SetPosition(place + Vector3(side * (APART * float(bearers.size()) - WAY), 0, 0));
            arm->SetLocalScale({side * SIZE, SIZE, 1});
            arm->SetLocalAngle(-side * 90);
            // Looks for the lowest edge of the arm's pictures. An arm that reaches 15 units below
            // the floor is raised by 15; one that doesn't reach it stays where it is.
            float fingers = place.y;
            for (const Ref<Picture>& part : arm->GetAllBelow<Picture>())
                fingers = std::min(fingers, part->Bounds().min.y);
            arm->SetPosition(arm->Position() + Vector3(0, place.y - fingers, 0));
            bearers.push_back(arm);
        }
        KeepOnly({});
        Light(trunk);
        for (const Ref<SceneObject>& arm : bearers) StartRoutine(Hop(arm, WAY));
        co_await Seconds(COME);
        Sounds::PlayAudioWithKey("fatality_pop");
        co_await MoveTo(trunk, place + Vector3(0, HIGH, 0), LIFT, Ease::OutBack);
        Walk(trunk, bearers, side);
        co_await Seconds(SEEN);
        EndSoon();
    }

    // The arms walk off on their hands, with the trunk. One hand is always on the ground.
    static void Walk(const Ref<SceneObject>& trunk, std::vector<Ref<SceneObject>> all, float side) {
        constexpr float WAY = 450, SECONDS = 1.5f, STEPS = 8, LIFT = 30;
        all.push_back(trunk);
        std::vector<Vector3> from;
        for (const Ref<SceneObject>& each : all) from.push_back(each->Position());
        Tween::Run(trunk, SECONDS, [=](float t) {
            for (size_t i = 0; i < all.size(); ++i) {
                // The two arms are half a wave apart, and negative values are cut to 0. At t =
                // 1/16 the first arm is 30 units up and the second is on the ground.
                const float lift = LIFT * std::max(0.f, std::sin(PI * (STEPS * t + float(i))));
                all[i]->SetPosition(from[i] + Vector3(side * WAY * t, all[i] == trunk ? 0 : lift, 0));
            }
        }).SetEase(Ease::Linear);
    }

    float explodeCharacterForce = 0;
};
REGISTER(FatalityPlasmaGrenade)
