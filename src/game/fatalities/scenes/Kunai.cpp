#include "game/characters/SkeletonRagdoll.h"
#include "game/fatalities/LastWord.h"
#include "sound/Sounds.h"

// The kunai is a fox's tail. It wags for joy, and slams the victim on the ground, left and right. Then the
// fox looks out of its hole.
class FatalityKunai : public FatalityLastWord {
    FIELDS(FatalityKunai, FatalityLastWord, foxBlueprint)
protected:
    Routine LastWord(CollisionInfo hit) override {
        constexpr float FAST = 0.07f, WAGS = 0.25f, VIEW_HEIGHT = 410, LEAN = 22, LIFTS = 0.25f,
                        PLEADS = 0.4f, WINDUP = 12, DOWN = 0.13f;
        Ref<SceneObject> tail = WeaponProp(hit);
        Ref<RigidBody> trunk = BodyOf(Body());
        if (!tail || !trunk) co_return;
        const Vector3 foot = FloorAt(trunk->Position().x - away * (REACH - DEEP));
        Frame(VIEW_HEIGHT, foot);
        Ref<SceneObject> tip = Scene::Create("Tip", tail->Parent());
        tip->SetPosition(trunk->Position());
        Wear(tip, tail, {-POINT, 0, 0}, SIZE);
        TweenHandle glad = Wag(tip, -90, LEAN, FAST);
        co_await Seconds(WAGS);
        glad.Kill();
        co_await Turn(tip, LyingAngle(), FAST);

        arm = Scene::Create("Arm", tail->Parent());
        arm->SetPosition(foot);
        arm->SetAngle(LyingAngle());
        Wear(arm, tail, {REACH - POINT, 0, 0}, SIZE);
        Seize();
        // The victim is drawn a little late, so the tail follows his body as it is drawn.
        tail->SetParent(CreateBoneAnchor(Manager().CharacterAnimation(), "body"));
        Pose("face_scream");
        for (float seconds : {0.32f, 0.27f}) co_await Slam(seconds);
        // A pause, as if that were all. Then comes the final slam.
        co_await Swing(90, LIFTS, Ease::OutQuad);
        Pose("face_default");
        co_await Seconds(PLEADS);
        Pose("face_scream");
        co_await Swing(90 + away * WINDUP, LIFTS / 2, Ease::OutQuad);
        co_await Slam(DOWN);
        Pose("face_ko");
        for (const Ref<RigidBody>& part : Bodies()) part->SetKinematic(false);
        tip->SetPosition(arm->PointToWorld({REACH, 0, 0}));
        tip->SetAngle(arm->Angle());
        Wear(tip, tail, {-POINT, 0, 0}, SIZE);
        co_await ShowFox(tip, foot);
    }
    // Keeps the head on, even if that was hit: his face is needed later.
    void BreakFirst(const CollisionInfo& hit) override {
        if (HitBone(hit) != Head()) return FatalityLastWord::BreakFirst(hit);
        Gore(Body(), UpAlong(hit.direction));
    }

private:
    // The tail goes back into its hole. The fox looks out to see what that was, and hides again.
    Routine ShowFox(Ref<SceneObject> tail, Vector3 hole) {
        constexpr float VIEW_HEIGHT = 350, ASIDE = 55, HIGH = 90, RETURNS = 0.35f, SUNK = 114, LEAN = 14,
                        WAGS = 0.16f, BESIDE = 130, BELOW = 240, RISES = 0.22f, LOOKS = 0.4f, THINKS = 0.9f,
                        LEAVES = 0.2f;
        const Vector3 down(0, -BELOW, 0);
        Frame(VIEW_HEIGHT, hole + Vector3(away * ASIDE, 0, 0));
        co_await Toss(tail, hole - Vector3(0, SUNK, 0), HIGH, TurnsTo(tail, -90), RETURNS);
        Sounds::PlayAudioWithKey("weapon_ground_pierce");
        Wag(tail, -90, LEAN, WAGS);
        const Vector3 place = FloorAt(hole.x - away * BESIDE);
        Ref<SceneObject> fox = LeaveProp(foxBlueprint, place + down, away > 0);
        if (!fox) co_return;
        Light(fox);
        Effect("effects/Dust", place);
        co_await MoveTo(fox, place, RISES, Ease::OutBack);
        co_await Seconds(LOOKS);
        TurnRound(fox);
        for (const Ref<SceneObject>& end : {fox, tail})  // both hide, as if nothing had happened
            Tween::Run(end, LEAVES,
                       [end, from = end->Position(), down](float t) { end->SetPosition(from + down * t); })
                .SetEase(Ease::InBack)
                .Delay(THINKS);
    }

    static constexpr float SIZE = 2.2f, POINT = 85, REACH = 235, DEEP = 25;

    // Returns the direction from the tail's foot to the victim when he lies on the ground, in degrees.
    float LyingAngle() const {
        constexpr float LOW = 11;
        return away > 0 ? LOW : 180 - LOW;
    }
    // Attaches his parts to `arm`, which swings him around, stiff with fright.
    void Seize() {
        for (const Ref<RigidBody>& part : Manager().CharacterRagdoll()->AttachedRigidbodies()) {
            part->SetKinematic(true);
            held.push_back({&part->Object(), arm->PointToLocal(part->Position()),
                            part->Object().Angle() - arm->Angle()});
        }
    }
    Routine Swing(float angle, float seconds, Ease ease) {
        Sounds::PlayAudioWithKey("weapon_whoosh_heavy");
        Tween::Run(arm, seconds, [this, from = arm->Angle(), angle](float t) {
            arm->SetAngle(Lerp(from, angle, t));
            for (const Held& each : held) {
                each.part->SetPosition(arm->PointToWorld(each.place));
                each.part->SetAngle(each.angle + arm->Angle());
            }
        }).SetEase(ease);
        co_await Seconds(seconds);
    }
    // Swings him over to the other side, and down on the ground.
    Routine Slam(float seconds) {
        constexpr float LIES = 0.08f;
        away = -away;
        co_await Swing(LyingAngle(), seconds, Ease::InQuad);
        Thud(FloorAt(arm->PointToWorld({REACH, 0, 0}).x), BODY);
        co_await Seconds(LIES);
    }

    struct Held {
        Ref<SceneObject> part;
        Vector3 place;  // in the local space of `arm`
        float angle;
    };
    std::vector<Held> held;
    Ref<SceneObject> foxBlueprint, arm;
};
REGISTER(FatalityKunai)
