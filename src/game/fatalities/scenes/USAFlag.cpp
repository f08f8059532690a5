#include "game/fatalities/Falling.h"
#include "sound/AudioManager.h"

// A sound, so many seconds after something.
struct SoundElement {
    std::string soundName;
    float time = 0;
    RECORD(SoundElement, soundName, time)
};

// A flag sets him off like a rocket, and he celebrates.
class FatalityUSAFlag : public FatalitySatelite {
    FIELDS(FatalityUSAFlag, FatalitySatelite, jumpForce, fireworksDelay, jetEffectBlueprint,
           fireworksEffectBlueprint, sounds)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float CAMERA_HEIGHT = 680;
        Pose("finish_him");
        Frame(CAMERA_HEIGHT);
        co_await FatalitySatelite::Play(blow);
    }
    Vector3 LaunchVelocity() const override { return {0, FatalitySatelite::LaunchVelocity().y, 0}; }
    void StrikeVictim() override {
        AudioManager::PlayAudioWithKey("satellite_character_collision");
        Shake(0.4f, 10);
        StartRoutine(Celebrate());
    }

private:
    Routine Celebrate() {
        constexpr float JET = 2;
        Limp();
        Hurl({0, jumpForce, 0});
        if (Ref<SceneObject> jet = Own(Effect(jetEffectBlueprint, &Body()->Object(), Body()->Position()))) {
            jet->SetLocalScale(Vector3(JET));
            jet->SetAngle(90);
        }
        co_await Seconds(fireworksDelay);
        Effect(fireworksEffectBlueprint, nullptr, Head()->Position());
        for (const SoundElement& sound : sounds)
            After(sound.time, [name = sound.soundName] { AudioManager::PlayAudioWithKey(name); });
        BurstOpen();
        Shake(0.5f, 10);
    }

    float jumpForce = 0, fireworksDelay = 1;
    AssetLink jetEffectBlueprint, fireworksEffectBlueprint;
    std::vector<SoundElement> sounds;
};
REGISTER(FatalityUSAFlag)
