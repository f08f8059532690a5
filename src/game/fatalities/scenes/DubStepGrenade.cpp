#include "engine/tween/Tween.h"
#include "game/fatalities/Pulse.h"

// The head swells, and shrinks again. Nothing. He opens his eyes. Wait for it. Then he has another head, and
// that one can dance.
class FatalityDubStepGrenade : public FatalityPulse {
    FIELDS(FatalityDubStepGrenade, FatalityPulse, speakerBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float NOTHING = 0.3f, UNTIL_THE_DROP = 0.75f;  // shares of the pulse
        constexpr float GAP = 0.35f, SKY = 520, FALLS = 0.4f, NECK = 56;
        const float begins = LongestDelay(), lasts = PulseSeconds();
        After(begins + NOTHING * lasts, [this] { Pose("face_default"); });
        After(begins + UNTIL_THE_DROP * lasts, [this] {
            Pose("face_scream");
            AudioManager::PlayAudioWithKey("dubstep_grenade_explosion");
        });
        co_await FatalityPulse::Play(blow);
        if (IsOldJoke()) {
            Victim().Faint();
            co_await Seconds(LIES_STILL);
            co_return co_await StagehandsWord(blow);
        }
        Ref<RigidBody> trunk = BodyOf(Body());
        if (!trunk) co_return;
        trunk->SetKinematic(true);  // it stands there, and waits for a new one
        co_await Seconds(GAP);
        PutAway(blow);
        const Vector3 neck = trunk->Position() + Vector3(0, NECK, 0);
        Ref<SceneObject> speaker = Leave(speakerBlueprint, neck + Vector3(0, SKY, 0));
        AudioManager::PlayAudioWithKey("satellite_flying");
        co_await MoveTo(speaker, neck, FALLS, Ease::InQuad);
        AudioManager::PlayAudioWithKey("satellite_character_collision");
        Shake(0.3f, 12);
        Cheer();
        co_await Dance(trunk, speaker);
    }
    void ExplodePart(const Ref<BoneFollower>& bone) override {
        FatalityPulse::ExplodePart(bone);
        if (bone != Head()) return;
        BreakAllJoint(BodyOf(bone));
        Blood(Body(), bone->Position(), Body()->Object().Angle() + 90);
        Shake(0.4f, 14);
    }

private:
    // From side to side and up and down: his limbs do the rest.
    Routine Dance(Ref<RigidBody> trunk, Ref<SceneObject> speaker) {
        constexpr float BEAT = 0.4f, HOP = 46, SWAY = 34, LEAN = 16, LOUD = 0.35f;
        constexpr int BEATS = 5;
        if (!speaker) co_return;
        const Vector3 place = trunk->Position(), neck = speaker->Position() - place;
        const float upright = trunk->Object().Angle();
        const Vector3 size = speaker->LocalScale();
        float side = 1;
        for (int beat = 0; beat < BEATS; ++beat, side = -side) {
            if (beat == BEATS - 3) Curtain();
            AudioManager::PlayAudioWithKey("character_hit_body");
            if (beat % 3 == 0) Effect("effects/MusicWaves", speaker->Position());
            Shake(0.1f, 5);
            Tween::Run(this, BEAT, [=](float t) {
                const float arch = std::sin(PI * t);
                trunk->Object().SetPosition(place + Vector3(side * SWAY * arch, HOP * arch, 0));
                trunk->Object().SetAngle(upright - side * LEAN * arch);
                speaker->SetPosition(trunk->Position() + neck + Vector3(side * LEAN * arch, 0, 0));
                speaker->SetAngle(-side * LEAN * arch);
                speaker->SetLocalScale(size * (1 + LOUD * (1 - t)));
            }).SetEase(Ease::Linear);
            co_await Seconds(BEAT);
        }
    }
    Ref<SceneObject> speakerBlueprint;
};
REGISTER(FatalityDubStepGrenade)
