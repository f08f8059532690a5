#include "game/fatalities/Breaking.h"

// Head, arms and legs fly off at once, and burn; from a blow on the head the head alone.
class FatalityBurningBall : public FatalityBreak {
    FIELDS(FatalityBurningBall, FatalityBreak, boneSystems)
protected:
    void BreakFirst(const CollisionInfo& blow) override {
        if (HitBone(blow) == Head()) return Burn(Head());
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
    std::vector<BoneParticleSystem> boneSystems;
};
REGISTER(FatalityBurningBall)
