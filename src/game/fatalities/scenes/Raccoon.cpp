// The raccoon climbs onto the victim, lights its jetpack, takes him for a ride, and gets out in time, with
// what was of use.

#include "game/weapons/kinds/Raccoon.h"
#include "engine/tween/Tween.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/Sounds.h"

class FatalityRaccoon : public FatalityBase {
    FIELDS(FatalityRaccoon, FatalityBase, preFatalityAnimationDelay, fatalityAnimationDelay, springValue,
           springOffsetValue, parachuteBlueprint)
    void StopFatality() override {
        FatalityBase::StopFatality();
        LetGo();
        if (isListening) Raccoon::OnRaccoonExplode = {};
        Sounds::StopAudioWithKey("raccoon_fatality_jetpack", 0.3f);
    }

protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float CAMERA_HEIGHT = 600, SECONDS_AFTER = 4;
        Announce();
        Victim().ForceNotRestore = true;
        Limp();
        Frame(CAMERA_HEIGHT);
        Ref<Raccoon> raccoon = blow.collider ? blow.collider->Object().GetAbove<Raccoon>() : nullptr;
        if (raccoon) co_await Ride(raccoon, blow.otherCollider);
        LetGo();
        Ref<SceneObject> loot = TakeFace();
        BurstOpen();
        Sounds::PlayAudioWithKey("raccoon_fatality_explode");
        currentTime = SECONDS_AFTER;
        co_await BailOut(loot);
    }

private:
    // On his underwear, and in his hat.
    Routine BailOut(Ref<SceneObject> loot) {
        constexpr float OPENS = 0.35f, UP = 20, SAILS = 1.3f, LANDS = 0.5f, CLOSER = 500, WIDE = 60,
                        SWAYS = 3, LEAN = 12, FEET = 30, ASIDE = 190, SIZE = 0.7f, LOOT = 330;
        static constexpr Vector3 BROW{60, 8, 0};
        Ref<SceneObject> raccoon = Leave(parachuteBlueprint, Body()->Position() + Vector3(0, UP, 0));
        if (!raccoon) co_return;
        Wear(raccoon, loot, BROW, SIZE);
        Light(raccoon);
        Frame(CLOSER, raccoon->Position());
        Unfold(raccoon);
        co_await Seconds(OPENS);
        Sounds::PlayAudioWithKey("character_snigger");
        const Vector3 from = raccoon->Position(),
                      to = FloorAt(from.x + (Victim().IsFlipped() ? -ASIDE : ASIDE)) + Vector3(0, FEET, 0);
        Tween::Run(raccoon, SAILS, [=](float t) {
            const float sway = std::sin(SWAYS * PI * t);
            raccoon->SetPosition(from + (to - from) * t + Vector3(WIDE * sway, 0, 0));
            raccoon->SetAngle(LEAN * sway);
        }).SetEase(Ease::Linear);
        After(SAILS - LANDS, [this, to] {
            Frame(LOOT, to);
            Curtain();
        });
        co_await Seconds(SAILS);
    }
    Routine Ride(Ref<Raccoon> raccoon, Ref<Collider> saddle) {
        constexpr float LARGE = 1.25f;  // one has to see who it is
        isListening = true;
        Raccoon::OnRaccoonExplode = [self = Ref<FatalityRaccoon>(this)] {
            if (self) self->hasExploded = true;
        };
        for (const Ref<Collider>& part : raccoon->Object().GetAllBelow<Collider>()) part->SetEnabled(false);
        raccoon->CachedRigidbody()->SetKinematic(true);
        raccoon->Object().SetAngle(0);
        if (Ref<Renderer> seen = raccoon->WeaponMesh()) seen->Object().SetLocalScale(Vector3(LARGE));
        After(preFatalityAnimationDelay, [raccoon] {
            if (raccoon) raccoon->EnablePreFatalityAnimation();
        });
        for (float end = currentTime - fatalityAnimationDelay; currentTime > end && raccoon && saddle;) {
            raccoon->Object().SetPosition(saddle->Position());  // it holds on while he falls
            co_await NextStep();
        }
        if (!raccoon) co_return;
        raccoon->EnableFatalityAnimation();
        Hold(raccoon->SpringJointRoot(), 2 * springValue, {springOffsetValue, 0});
        Hold(raccoon->SpringJointSecondRoot(), springValue, {0, 0});
        co_await Until([this, raccoon] { return hasExploded || !raccoon; });
    }
    void Hold(const Ref<RigidBody>& by, float spring, Vector2 anchor) {
        constexpr float DAMPING = 20'000;
        Ref<SpringJoint> joint = Victim().RootRigidBody()->Object().Add<SpringJoint>();
        joint->Set(spring, DAMPING, anchor);
        joint->Connect(by);
        springs.push_back(joint);
    }
    void LetGo() {
        for (const Ref<SpringJoint>& spring : std::exchange(springs, {}))
            if (spring) spring->Break();
    }

    float preFatalityAnimationDelay = 0.1f, fatalityAnimationDelay = 1;
    float springValue = 1'000'000, springOffsetValue = 40;
    Ref<SceneObject> parachuteBlueprint;
    std::vector<Ref<SpringJoint>> springs;
    bool isListening = false, hasExploded = false;
};
REGISTER(FatalityRaccoon)
