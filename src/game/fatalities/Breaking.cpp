#include "game/fatalities/Breaking.h"

#include "engine/core/Random.h"

REGISTER(FatalityBreak)

// Tears off the head or a limb at random, wherever the victim was hit.
class FatalityBreakRandom : public FatalityBreak {
    FIELDS(FatalityBreakRandom, FatalityBreak)
protected:
    void BreakFirst(const CollisionInfo&) override {
        std::vector<Ref<BoneFollower>> limbs = Manager().GetUtilityBones(FatalityParts::AllExceptBody);
        Break(Random().Element(limbs));
    }
};
REGISTER(FatalityBreakRandom)

// The part that was hit just drops off, without blood.
class FatalityThrow : public FatalityBase {
    FIELDS(FatalityThrow, FatalityBase)
protected:
    Routine Play(CollisionInfo hit) override {
        PlayDrum();
        Cheer();
        Victim().ApplyCharacterRagdoll(false);
        if (Ref<RigidBody> part = BodyOf(HitBone(hit))) {
            part->SetFrozen(FreezeAxes::None);
            BreakAllJoint(part);
            Victim().SetColliders(false);
        }
        co_return;
    }
};
REGISTER(FatalityThrow)
