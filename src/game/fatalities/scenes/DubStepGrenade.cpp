#include "game/fatalities/Pulse.h"

// The bass takes the head off altogether.
class FatalityDubStepGrenade : public FatalityPulse {
    FIELDS(FatalityDubStepGrenade, FatalityPulse)
protected:
    void ExplodePart(const Ref<BoneFollower>& bone) override {
        FatalityPulse::ExplodePart(bone);
        if (bone != Head()) return;
        BreakAllJoint(BodyOf(bone));
        Blood(Body(), bone->Position(), Body()->Object().Angle() + 90);
    }
};
REGISTER(FatalityDubStepGrenade)
