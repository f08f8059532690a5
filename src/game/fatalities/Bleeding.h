#pragma once
// The victim stands there and bleeds where he was hit, first in front, then behind as well. A hit head also
// spills its brain, a hit body its guts.

#include "game/fatalities/FatalityBase.h"

class FatalityBleeding : public FatalityBase {
    FIELDS(FatalityBleeding, FatalityBase, bleedingParts)
protected:
    Routine Play(CollisionInfo hit) override {
        PlayDrum();
        Cheer();
        Victim().ApplyCharacterRagdoll(false);
        Victim().KnockBack(hit);
        Ref<BoneFollower> bone = HitBone(hit);
        if (!bone) co_return;
        constexpr float THROUGH = 0.55f;  // seconds
        const float out = AngleOf(Flat(hit.direction)) - 180;
        Blood(bone, hit.position, out);
        After(THROUGH, [=, this] { Blood(bone, bone->Position(), out - 180); });
        const std::vector<Ref<BoneFollower>> spilling = Manager().GetUtilityBones(bleedingParts);
        if (std::find(spilling.begin(), spilling.end(), bone) != spilling.end()) {
            Wound();
            Gore(bone, UpAlong(hit.direction));
        }
        LookAt(&bone->Object());
        co_await Notice(hit);
    }
    virtual Routine Notice(CollisionInfo) { return NoticeAndFaint(); }

private:
    FatalityParts bleedingParts = FatalityParts::All;
};
