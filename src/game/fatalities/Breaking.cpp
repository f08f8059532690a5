#include "game/fatalities/Breaking.h"

#include "engine/core/Random.h"

REGISTER(FatalityBreak)

// Tears off the head or any limb, wherever the blow landed.
class FatalityBreakRandom : public FatalityBreak {
    FIELDS(FatalityBreakRandom, FatalityBreak)
protected:
    void BreakFirst(const CollisionInfo&) override {
        std::vector<Ref<BoneFollower>> limbs = Manager().GetUtilityBones(FatalityParts::AllExceptBody);
        Break(Random().Element(limbs));
    }
};
REGISTER(FatalityBreakRandom)

// Only loosens what was hit: it drops off.
class FatalityThrow : public FatalityBase {
    FIELDS(FatalityThrow, FatalityBase)
protected:
    Routine Play(CollisionInfo blow) override {
        Announce();
        Cheer();
        Victim().ApplyCharacterRagdoll(false);
        if (Ref<RigidBody> part = BodyOf(HitBone(blow))) {
            part->SetFrozen(FreezeAxes::None);
            BreakAllJoint(part);
            Victim().SetColliders(false);
        }
        co_return;
    }
};
REGISTER(FatalityThrow)
