#pragma once
// The victim stands there and bleeds where he was hit, first in front, then behind as well. A hit head also
// spills its brain, a hit body its guts.

#include "game/fatalities/FatalityBase.h"

class FatalityBleeding : public FatalityBase {
    FIELDS(FatalityBleeding, FatalityBase, bleedingParts)
protected:
    Routine Play(CollisionInfo blow) override {
        PlayDrum();
        Cheer();
        Victim().ApplyCharacterRagdoll(false);
        Victim().KnockBack(blow);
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
    virtual Routine Notice(CollisionInfo) { return NoticeAndFaint(); }

private:
    FatalityParts bleedingParts = FatalityParts::All;
};
