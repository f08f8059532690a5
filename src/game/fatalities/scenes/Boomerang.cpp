#include "engine/tween/Tween.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/Sounds.h"

// The boomerang flies on, and the victim mocks the shooter. Then the boomerang comes back from behind, takes
// the victim's head once round the stage, and puts it back, more or less: on his boots.
class FatalityBoomerang : public FatalityBase {
    FIELDS(FatalityBoomerang, FatalityBase, boomerangBlueprint)
protected:
    Routine Play(CollisionInfo hit) override {
        constexpr float THINKS = 0.5f, RETURNS = 0.45f;  // seconds
        constexpr float FAR = 900, TURNS = 4, SIZE = 1.7f;
        HideWeapon(hit);  // the thrown boomerang may still hover, and would fly home
        PlayDrum();
        Pose("taunt");
        co_await Seconds(THINKS);
        const Vector3 behind(Shooter().Position().x < Victim().Position().x ? FAR : -FAR, FAR / 4, 0);
        const Vector3 neck = AboveHead(0);
        Ref<SceneObject> boomerang = LeaveProp(boomerangBlueprint, neck + behind);
        if (boomerang) {
            boomerang->SetLocalScale(SIZE);
            Tween::Run(boomerang, RETURNS, [=](float t) {
                boomerang->SetPosition(neck + behind * (1 - t));
                boomerang->SetAngle(360 * TURNS * t);
            }).SetEase(Ease::Linear);
        }
        Sounds::PlayAudioWithKey("boomerang_activation_flying");
        co_await Seconds(RETURNS);
        if (!Victim().IsFinishHim) co_return;
        Ref<SceneObject> head = TakeHead();
        BurstOpen();
        Shake(0.5f, 10);
        for (const Ref<RigidBody>& boot : LeaveBoots()) {
            Resize(boot->Name(), LARGE);
            boot->Object().SetPosition(boot->Position() + Vector3(0, KNEES * (1 - 1 / LARGE), 0));
        }
        KeepOnly({"shin_l", "shin_r"});
        if (!boomerang || !head) co_return EndSoon();
        co_await BringBack(boomerang, head, behind.x > 0 ? -1.f : 1.f);
    }

private:
    static constexpr float LARGE = 1.6f, KNEES = 70;  // scale of the boots; their height at that scale

    // The boomerang takes his head once round the stage, sets it down on his boots and leaves. Then it comes
    // back, as boomerangs do, and sticks in his head.
    Routine BringBack(Ref<SceneObject> boomerang, Ref<SceneObject> head, float away) {
        constexpr float HEIGHT = 420, WIDE = 250, HIGH = 130, MIDDLE = 210, ROUND = 1, TURNS = 5,
                        SETTLES = 0.25f, LEAVES = 0.45f, SKY = 900, PROUD = 0.3f, RETURNS = 0.3f, TEMPLE = 64,
                        NODS = 0.08f, LEAN = 22;
        constexpr int IN_FRONT_OF_HAT = 70;
        Frame(HEIGHT);
        Light(boomerang);
        Sounds::PlayAudioWithKey("boomerang_activation_flying");
        const Vector3 start = boomerang->Position(), middle = Floor() + Vector3(0, MIDDLE, 0);
        Tween::Run(boomerang, ROUND, [=](float t) {
            const float angle = 2 * PI * t;
            const Vector3 loop = middle + Vector3(away * WIDE * std::sin(angle), HIGH * std::cos(angle), 0);
            const float blend = std::min(t * 6, 1.f);
            boomerang->SetPosition(start + (loop - start) * blend);
            boomerang->SetAngle(-away * 360 * TURNS * t);
            head->SetPosition(boomerang->Position());
            head->SetLocalAngle(away * 30 * std::sin(angle * 2));
        }).SetEase(Ease::Linear);
        co_await Seconds(ROUND);
        Light(head);
        StartRoutine(Toss(boomerang, middle + Vector3(away * SKY, HIGH, 0), 0, 2, LEAVES));
        head->SetLocalAngle(0);
        co_await MoveTo(head, Floor() + Vector3(0, KNEES, 0), SETTLES, Ease::InQuad);
        Sounds::PlayAudioWithKey("weapon_ground_wood");
        Effect("effects/Dust", Floor());
        Shake(0.2f, 6);
        co_await Seconds(PROUD);
        EndSoon();
        Sounds::PlayAudioWithKey("weapon_whoosh");
        co_await Toss(boomerang, head->Position() + Vector3(away * TEMPLE / 4, TEMPLE, 0), 0, 2, RETURNS);
        boomerang->SetParent(head);
        Renderer::SetOrderRecursively(*boomerang, IN_FRONT_OF_HAT);
        Sounds::PlayAudioWithKey("weapon_hit_soft");
        Effect("effects/HitSmall", boomerang->Position());
        Shake(0.2f, 8);
        co_await Turn(head, away * LEAN, NODS);
        co_await Turn(head, 0, 2 * NODS);
    }

    Ref<SceneObject> boomerangBlueprint;
};
REGISTER(FatalityBoomerang)
