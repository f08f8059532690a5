#include "game/characters/SkeletonRagdoll.h"
#include "game/fatalities/FatalityBase.h"

// All above the belt flies off; the legs stay where they stood. Then the head comes back to them, and fits.
class FatalityPlasmaGrenade : public FatalityBase {
    FIELDS(FatalityPlasmaGrenade, FatalityBase, explodeCharacterForce)
protected:
    Routine Play(CollisionInfo) override {
        constexpr float NECK = 12, STAND = 1.1f, SPIN = 3;
        const float f = explodeCharacterForce;
        Announce();
        Manager().CharacterRagdoll()->Deactivate();  // the blast has bent his knees
        Pose("death_by_guillotine_pose");
        Manager().CharacterAnimation()->Step(1);
        Victim().ApplyCharacterRagdoll(false);
        std::vector<Ref<RigidBody>> standing;
        for (const char* leg : {"shin_l", "thigh_l", "shin_r", "thigh_r"})
            if (Ref<RigidBody> part = BodyOf(Manager().GetUtilityBone(leg))) {
                part->SetKinematic(true);
                standing.push_back(part);
            }
        const Vector3 hips = Body()->Position() + Vector3(0, NECK, 0);
        Fling("head", {0, f, 0});
        for (const std::string part : {"arm", "forearm", "hand"}) {
            Fling(part + "_l", {-f, f, 0});
            Fling(part + "_r", {f, f, 0});
        }
        Fling("body", {0.4f * f, 0.5f * f, 0});
        Gore(Head());
        Gore(Body());
        Wound();
        Ref<RigidBody> head = BodyOf(Head());
        if (!head) co_return;
        co_await Until([&] { return head->Velocity().y < 0 && head->Position().y < hips.y; });
        head->SetKinematic(true);
        head->Object().SetPosition(hips);
        standing.push_back(head);
        co_await Seconds(STAND);
        for (const Ref<RigidBody>& part : standing) {
            part->SetKinematic(false);
            part->SetSpin(Victim().IsFlipped() ? SPIN : -SPIN);
        }
    }

private:
    float explodeCharacterForce = 0;
};
REGISTER(FatalityPlasmaGrenade)
