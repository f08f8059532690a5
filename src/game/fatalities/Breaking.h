#pragma once
// Tears off what was hit, and more with each further cut.

#include <set>

#include "game/characters/BodyParts.h"
#include "game/fatalities/FatalityBase.h"
#include "sound/Sounds.h"

class FatalityBreak : public FatalityBase {
    FIELDS(FatalityBreak, FatalityBase)
    void Cut(const CollisionInfo& blow) override { Break(HitBone(blow)); }

protected:
    Routine Play(CollisionInfo blow) override {
        Announce();
        Cheer();
        Sounds::PlayAudioWithKey("fatality_break");
        Victim().ApplyCharacterRagdoll(false);
        Victim().TakeBlow(blow);
        BreakFirst(blow);
        if (isOffHisFeet) {
            constexpr float KNEELS = 0.35f, FALLS_OVER = 0.3f;
            co_await Seconds(KNEELS);  // and would stay so
            Collapse();
            co_await Seconds(FALLS_OVER);
        } else {
            co_await NoticeLate();
        }
    }
    virtual void BreakFirst(const CollisionInfo& blow) {
        Break(HitBone(blow));
        if (HitBone(blow) == Body()) Gore(Body(), UpAlong(blow.direction));  // it stays whole, but it spills
    }
    void Break(const Ref<BoneFollower>& bone) {
        if (Ref<RigidBody> body = BodyOf(bone); body && bone == Body())
            return body->SetFrozen(FreezeAxes::Rotation);
        if (!bone || bone == Body() || !torn.insert(bone->BoneName()).second) return;
        isOffHisFeet |= BodyPartsHelper::TypeByName(bone->BoneName()) == BodyPartsType::BodyPartsTypeLegs;
        TearOff(bone);
    }

    bool isOffHisFeet = false;  // else what is left of him stands for a moment

private:
    std::set<std::string> torn;
};
