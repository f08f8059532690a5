#include "engine/render/Particles.h"
#include "engine/tween/Tween.h"
#include "game/fatalities/Pulse.h"

// The victim's head swells and shrinks again. Wait for it: then it bursts. A loudspeaker lands on his neck,
// and he dances, until the neighbour below the stage knocks with a broom. The victim turns the music down.
class FatalityDubStepGrenade : public FatalityPulse {
    FIELDS(FatalityDubStepGrenade, FatalityPulse, speakerBlueprint, handleBlueprint, fistBlueprint)
protected:
    Routine Play(CollisionInfo hit) override {
        constexpr float UNTIL_SHRUNK = 0.3f, UNTIL_THE_DROP = 0.75f;  // fractions of the pulse's duration
        constexpr float GAP = 0.2f, SKY = 520, FALLS = 0.35f, VIEW_HEIGHT = 340, QUIET = 0.35f, HEARS = 0.15f;
        const float begins = LongestDelay(), lasts = PulseSeconds();
        After(begins + UNTIL_SHRUNK * lasts, [this] { Pose("face_default"); });
        After(begins + UNTIL_THE_DROP * lasts, [this] {
            Pose("face_scream");
            Sounds::PlayAudioWithKey("dubstep_grenade_explosion");
        });
        co_await FatalityPulse::Play(hit);
        if (TryCallStagehand()) {
            Victim().Faint();
            co_await Seconds(LIES_STILL);
            co_return co_await PlayStagehand(hit);
        }
        Ref<RigidBody> trunk = BodyOf(Body());
        if (!trunk) co_return;
        trunk->SetKinematic(true);  // his body stands there and waits for a new head
        co_await Seconds(GAP);
        HideWeapon(hit);
        const Vector3 stump = trunk->Position() + neckOffset;
        Ref<SceneObject> speaker = LeaveProp(speakerBlueprint, stump + Vector3(0, SKY, 0));
        if (!speaker) co_return;
        Sounds::PlayAudioWithKey("satellite_flying");
        co_await MoveTo(speaker, stump, FALLS, Ease::InQuad);
        Sounds::PlayAudioWithKey("satellite_character_collision");
        Shake(0.3f, 12);
        Cheer();
        Frame(VIEW_HEIGHT, trunk->Position());
        co_await Dance(trunk, speaker, 3, 1);
        co_await Knock(trunk, speaker);
        co_await Seconds(HEARS);
        EndSoon();
        co_await Dance(trunk, speaker, 5, QUIET);
    }
    void ExplodePart(const Ref<BoneFollower>& bone) override {
        FatalityPulse::ExplodePart(bone);
        if (bone != Head()) return;
        if (Ref<RigidBody> trunk = BodyOf(Body())) neckOffset = bone->Position() - trunk->Position();
        BreakAllJoint(BodyOf(bone));
        Blood(Body(), bone->Position(), Body()->Object().Angle() + 90);
        Shake(0.4f, 14);
    }
    void CreateBloodEffects() override {}  // ExplodePart already shows blood at the neck

private:
    // He sways and hops to the beat, and the ragdoll's limbs follow. The lower the volume, the smaller his
    // movements.
    Routine Dance(Ref<RigidBody> trunk, Ref<SceneObject> speaker, int beats, float volume) {
        constexpr float BEAT = 0.4f, HOP = 46, SWAY = 34, LEAN = 16, LOUD = 0.35f, SMALL = 0.6f;
        const Vector3 place = trunk->Position(), size = speaker->LocalScale() * (volume < 1 ? SMALL : 1);
        const float upright = trunk->Object().Angle();
        float side = volume;
        for (int beat = 0; beat < beats; ++beat, side = -side) {
            Sounds::PlayAudioWithKey("character_hit_body", volume);
            if (volume == 1) {
                if (beat == 0) waves = Effect("effects/MusicWaves", speaker->Position());
                Shake(0.1f, 5);
            }
            Tween::Run(this, BEAT, [=, this](float t) {
                const float arch = std::sin(PI * t);
                trunk->Object().SetPosition(place + Vector3(side * SWAY * arch, volume * HOP * arch, 0));
                trunk->Object().SetAngle(upright - side * LEAN * arch);
                speaker->SetPosition(trunk->Position() + neckOffset + Vector3(side * LEAN * arch, 0, 0));
                speaker->SetAngle(-side * LEAN * arch);
                speaker->SetLocalScale(size * (1 + LOUD * volume * (1 - t)));
            }).SetEase(Ease::Linear);
            co_await Seconds(BEAT);
        }
    }
    // The neighbour knocks against the ceiling three times, with a broom. The victim dances on that ceiling.
    Routine Knock(Ref<RigidBody> trunk, Ref<SceneObject> speaker) {
        constexpr float BESIDE = 115, HIGH = 95, UP = 0.07f, STAYS = 0.07f, DOWN = 0.14f, HOP = 34;
        const Vector3 ground = FloorAt(trunk->Position().x + (Victim().IsFlipped() ? -BESIDE : BESIDE)),
                      below = ground - Vector3(0, HIGH, 0), place = trunk->Position();
        Ref<SceneObject> handle = BringProp(handleBlueprint, below);
        if (!handle) co_return;
        if (waves) waves->Get<ParticleEffect>()->Stop();
        for (int knock = 0; knock < 3; ++knock) {
            co_await MoveTo(handle, ground + Vector3(0, HIGH, 0), UP, Ease::Linear);
            Thud(ground, WOOD);
            Tween::Run(this, STAYS + DOWN, [=, this](float t) {
                trunk->Object().SetPosition(place + Vector3(0, HOP * std::sin(PI * t), 0));
                speaker->SetPosition(trunk->Position() + neckOffset);
            }).SetEase(Ease::Linear);
            co_await Seconds(STAYS);
            co_await MoveTo(handle, below, DOWN);
        }
        co_await Threaten(below, ground + Vector3(0, HIGH, 0));
    }
    // The neighbour shakes a fist at him, through the same hole.
    Routine Threaten(Vector3 below, Vector3 above) {
        constexpr float COMES = 0.15f, LEAN = 14, SHAKES = 0.09f, STAYS = 0.5f;
        Ref<SceneObject> fist = BringProp(fistBlueprint, below);
        if (!fist) co_return;
        co_await MoveTo(fist, above, COMES, Ease::OutBack);
        Sounds::PlayAudioWithKey("character_man_beefy_scream");
        Wag(fist, 0, LEAN, SHAKES);
        co_await Seconds(STAYS);
        StartRoutine(MoveTo(fist, below, COMES, Ease::InQuad));
    }

    Ref<SceneObject> speakerBlueprint, handleBlueprint, fistBlueprint, waves;
    Vector3 neckOffset{0};  // from his trunk to his neck, where the loudspeaker sits
};
REGISTER(FatalityDubStepGrenade)
