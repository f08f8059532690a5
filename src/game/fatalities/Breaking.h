#pragma once
// Tears off the part that was hit, and further parts as the weapon cuts through them.

#include <set>

#include "game/characters/BodyParts.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/Sounds.h"

class FatalityBreak : public FatalityBase {
    FIELDS(FatalityBreak, FatalityBase)
    void Cut(const CollisionInfo& hit) override { Break(HitBone(hit)); }

protected:
    Routine Play(CollisionInfo hit) override {
        PlayDrum();
        Cheer();
        Sounds::PlayAudioWithKey("fatality_break");
        Victim().ApplyCharacterRagdoll(false);
        Victim().KnockBack(hit);
        BreakFirst(hit);
        if (isOffHisFeet) {
            constexpr float KNEELS = 0.35f, FALLS_OVER = 0.3f;
            co_await Seconds(KNEELS);  // without Collapse, the victim would stay on his knees
            Collapse();
            co_await Seconds(FALLS_OVER);
        } else {
            co_await NoticeAndFaint();
        }
    }
    virtual void BreakFirst(const CollisionInfo& hit) {
        Break(HitBone(hit));
        // The body can't come off, but it spills its guts.
        if (HitBone(hit) == Body()) Gore(Body(), UpAlong(hit.direction));
    }
    void Break(const Ref<BoneFollower>& bone) {
        if (Ref<RigidBody> body = BodyOf(bone); body && bone == Body())
            return body->SetFrozen(FreezeAxes::Rotation);
        if (!bone || bone == Body() || !torn.insert(bone->BoneName()).second) return;
        isOffHisFeet |= BodyPartsHelper::TypeByName(bone->BoneName()) == BodyPartsType::BodyPartsTypeLegs;
        TearOff(bone);
    }

    bool isOffHisFeet = false;  // if true, the victim falls at once

private:
    std::set<std::string> torn;
};
