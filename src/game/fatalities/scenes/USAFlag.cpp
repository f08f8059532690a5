#include "engine/tween/Tween.h"
#include "game/fatalities/Falling.h"
#include "sound/AudioManager.h"

// A sound, so many seconds after something.
struct SoundElement {
    std::string soundName;
    float time = 0;
    RECORD(SoundElement, soundName, time)
};

// A flag sets him off like a rocket, and he celebrates. His head comes down between the horns on the pole: a
// prize! Then somebody remembers that he is dead, and the flag goes to half-mast.
class FatalityUSAFlag : public FatalitySatelite {
    FIELDS(FatalityUSAFlag, FatalitySatelite, jumpForce, fireworksDelay, jetEffectBlueprint,
           fireworksEffectBlueprint, sounds)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float CAMERA_HEIGHT = 720;
        Pose("finish_him");
        Frame(CAMERA_HEIGHT);
        thrown = blow;
        co_await FatalitySatelite::Play(blow);
    }
    void Launch() override {
        FatalitySatelite::Launch();
        KeepUpright();
    }
    Vector3 LaunchVelocity() const override { return {0, FatalitySatelite::LaunchVelocity().y, 0}; }
    void StrikeVictim() override {
        AudioManager::PlayAudioWithKey("satellite_character_collision");
        Shake(0.4f, 10);
        StartRoutine(Plant());
        StartRoutine(Celebrate());
    }

private:
    // Beside him, where nothing carries it off.
    Routine Plant() {
        constexpr float ASIDE = 80, HEIGHT = 130, SECONDS = 0.12f;
        Satelite()->SetLayerOfAll("CharacterGuts");
        if (Ref<RigidBody> pole = Satelite()->Get<RigidBody>()) pole->SetKinematic(true);
        const Vector3 place = Floor(Victim().IsFlipped() ? ASIDE : -ASIDE) + Vector3(0, HEIGHT, 0);
        co_await MoveTo(Satelite(), place, SECONDS, Ease::InQuad);
        AudioManager::PlayAudioWithKey("weapon_ground_pierce");
    }
    Routine Celebrate() {
        constexpr float JET = 2;
        Limp();
        Hurl({0, jumpForce, 0});
        Ref<SceneObject> jet = Own(Effect(jetEffectBlueprint, &Body()->Object(), Body()->Position()));
        if (jet) {
            jet->SetLocalScale(Vector3(JET));
            jet->SetAngle(90);
        }
        co_await Seconds(fireworksDelay);
        Effect(fireworksEffectBlueprint, nullptr, Head()->Position());
        for (const SoundElement& sound : sounds)
            After(sound.time, [name = sound.soundName] { AudioManager::PlayAudioWithKey(name); });
        Scene::Destroy(jet);
        Victim().RemoveAllDriveIntoWeapon();
        BurstOpen();
        if (IsOldJoke()) co_return co_await StagehandsWord(thrown);
        if (Ref<RigidBody> trunk = BodyOf(Body())) trunk->SetKinematic(true);  // it is confetti
        KeepOnly(LIMBS);
        Shake(0.5f, 10);
        co_await Ring(TakeHead());
    }
    Routine Ring(Ref<SceneObject> head) {
        constexpr float POLE = 52, SINKS = 1.1f, SWAYS = 3, WIDE = 60, SPINS = 0.12f, LEAN = 12, CLOSER = 420,
                        SIZE = 1.15f, SILENCE = 0.4f, MOURNS = 0.9f;
        if (!head || !Satelite()) co_return;
        Frame(CLOSER, 0, SINKS);
        const Vector3 to = Satelite()->Position() + Vector3(0, POLE, 0);
        Tween::Run(head, SINKS, [=](float t) { head->SetLocalScale(Vector3(Lerp(1, SIZE, t))); });
        co_await Sink(head, to, {WIDE, LEAN, SWAYS}, SINKS, Ease::InOutSine);
        AudioManager::PlayAudioWithKey("bullseye");
        for (float angle : {LEAN, -LEAN, LEAN, 0.f}) co_await Turn(head, angle, SPINS);
        head->SetParent(Satelite());
        co_await Seconds(SILENCE);
        Satelite()->GetBelow<Skeleton>()->Play(1, "lower", false);
        AudioManager::PlayAudioWithKey("lose");
        co_await Seconds(MOURNS);
        Curtain();
    }

    float jumpForce = 0, fireworksDelay = 1;
    AssetLink jetEffectBlueprint, fireworksEffectBlueprint;
    std::vector<SoundElement> sounds;
    CollisionInfo thrown;
};
REGISTER(FatalityUSAFlag)
