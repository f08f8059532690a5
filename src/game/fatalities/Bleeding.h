#pragma once
// Spills what was hit: brain or stuffing. Limbs only bleed. He stands there and leaks in front, then behind
// as well.

#include "game/fatalities/FatalityBase.h"

class FatalityBleeding : public FatalityBase {
    FIELDS(FatalityBleeding, FatalityBase, bleedingParts)
protected:
    Routine Play(CollisionInfo blow) override {
        Announce();
        Cheer();
        Victim().ApplyCharacterRagdoll(false);
        Victim().TakeBlow(blow);
        Ref<BoneFollower> bone = HitBone(blow);
        if (!bone) co_return;
        constexpr float THROUGH = 0.55f;  // seconds
        const float out = AngleOf(Flat(blow.direction)) - 180;
        Blood(bone, blow.position, out);
        After(THROUGH, [=, this] { Blood(bone, bone->Position(), out - 180); });
        const std::vector<Ref<BoneFollower>> spilling = Manager().GetUtilityBones(bleedingParts);
        if (std::find(spilling.begin(), spilling.end(), bone) != spilling.end()) {
            Wound();
            Gore(bone, UpAlong(blow.direction));
        }
        LookAt(&bone->Object());
        co_await Notice(blow);
    }
    virtual Routine Notice(CollisionInfo) { return NoticeLate(); }  // what it has done to him

private:
    FatalityParts bleedingParts = FatalityParts::All;
};
