#include "game/characters/SkeletonRagdoll.h"
#include "game/fatalities/FatalityBase.h"

// Bursts the whole body. Its boots stay where it stood, and smoke, until they tip over one after the other.
class FatalityExplode : public FatalityBase {
    FIELDS(FatalityExplode, FatalityBase, isExplodeCollidedObject, smoulderEffectBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float STAND = 1.3f, APART = 0.4f, SPIN = 3, DRIFT = 200;
        const float away = blow.direction.x < 0 ? -1 : 1;  // or all would come down on the boots
        Announce();
        Burst();
        Push({away * DRIFT, 0, 0});
        const std::vector<Ref<RigidBody>> boots = LeaveBoots();
        for (const Ref<BoneFollower>& bone :
             isExplodeCollidedObject ? std::vector{HitBone(blow)} : std::vector{Body(), Head()})
            Gore(bone, Normalized(Vector3(away, 1, 0)));
        Wound();
        co_await Seconds(STAND);
        for (const Ref<RigidBody>& boot : boots) {
            boot->SetKinematic(false);
            boot->SetSpin(Victim().IsFlipped() ? SPIN : -SPIN);
            co_await Seconds(APART);
        }
    }

private:
    std::vector<Ref<RigidBody>> LeaveBoots() {
        Ref<Skeleton> puppet = Manager().CharacterAnimation();
        const std::vector<BoneData>& bones = puppet->Data()->Bones();
        std::vector<Ref<RigidBody>> boots;
        for (const std::string leg : {"_r", "_l"}) {
            Ref<RigidBody> boot = Manager().CharacterRagdoll()->GetRigidbody("shin" + leg);
            const int shin = puppet->Bone("shin" + leg), foot = puppet->Bone("foot" + leg);
            if (!boot || foot < 0) continue;
            const float knee = bones[std::size_t(puppet->Bone("body"))].y - bones[std::size_t(shin)].x;
            boot->SetKinematic(true);
            boot->Object().SetLocalPosition({puppet->BonePosition(foot).x, knee, 0});
            boot->Object().SetLocalAngle(-90);
            Effect(smoulderEffectBlueprint, &Object(), boot->Position());
            boots.push_back(boot);
        }
        return boots;
    }
    bool isExplodeCollidedObject = true;  // gore from the part that was hit, or from body and head
    AssetLink smoulderEffectBlueprint;    // out of the boots
};
REGISTER(FatalityExplode)
