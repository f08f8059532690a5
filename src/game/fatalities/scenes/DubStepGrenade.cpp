#include "game/fatalities/Pulse.h"

// The head swells, and shrinks again. Nothing. He opens his eyes. Wait for it.
class FatalityDubStepGrenade : public FatalityPulse {
    FIELDS(FatalityDubStepGrenade, FatalityPulse)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float NOTHING = 0.3f, UNTIL_THE_DROP = 0.75f;  // shares of the pulse
        constexpr float HOP = 230, BEAT = 0.44f;
        const float begins = LongestDelay(), lasts = PulseSeconds();
        After(begins + NOTHING * lasts, [this] { Pose("face_default"); });
        After(begins + UNTIL_THE_DROP * lasts, [this] {
            Pose("face_scream");
            AudioManager::PlayAudioWithKey("dubstep_grenade_explosion");
        });
        co_await FatalityPulse::Play(blow);
        ComeCloser();
        co_await Seconds(LIES_STILL);
        for (int beat = 0; beat < 4; ++beat) {  // it goes on in what is left of him
            AudioManager::PlayAudioWithKey("character_hit_body");
            Push({0, HOP, 0});
            Shake(0.1f, 5);
            co_await Seconds(BEAT);
        }
        Curtain();
    }
    void ExplodePart(const Ref<BoneFollower>& bone) override {
        FatalityPulse::ExplodePart(bone);
        if (bone != Head()) return;
        BreakAllJoint(BodyOf(bone));
        Blood(Body(), bone->Position(), Body()->Object().Angle() + 90);
        Shake(0.4f, 14);
    }
};
REGISTER(FatalityDubStepGrenade)
