// Things out of the sky that do more than fall.

#include "game/characters/Character.h"
#include "game/characters/SkeletonRagdoll.h"
#include "game/fatalities/Falling.h"
#include "sound/AudioManager.h"

// The victim freezes, and has to watch what comes down on him.
class FatalitySubZeroIce : public FatalitySatelite {
    FIELDS(FatalitySubZeroIce, FatalitySatelite, frostEffectBlueprint, crackEffectBlueprint)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float CAMERA_HEIGHT = 600;
        AudioManager::PlayAudioWithKey("frozen_spear_fatality_start_1");
        AudioManager::PlayAudioWithKey("frozen_spear_fatality_start_2");
        // Runs beside the scene and doesn't hold it up: the second sound is stopped after one
        // second, while the first is left to end by itself.
        After(1, [] { AudioManager::StopAudioWithKey("frozen_spear_fatality_start_2", 0.5f); });
        // The length of the clip is not used, as the scene doesn't wait for the freezing to
        // finish.
        DeathClip(FatalityManager::DEATH_FREEZE);
        // Kept in a member because StrikeVictim has to remove it. It is set before the base scene
        // runs, for the strike may come during that.
        ice = Own(Effect(frostEffectBlueprint, nullptr, Floor()));
        Frame(CAMERA_HEIGHT);
        co_await FatalitySatelite::Play(blow);
    }
    void StrikeVictim() override {
        for (int sound = 1; sound <= 5; ++sound)
            AudioManager::PlayAudioWithKey(Format("frozen_spear_fatality_explode_{0}", sound));
        // The ice goes and the crack appears at the body's place before the base class deals with
        // the victim, so the position is still the one in which he was frozen.
        Scene::Destroy(ice);
        Effect(crackEffectBlueprint, nullptr, Body()->Position());
        FatalitySatelite::StrikeVictim();
    }

private:
    AssetLink frostEffectBlueprint, crackEffectBlueprint;
    Ref<SceneObject> ice;
};
REGISTER(FatalitySubZeroIce)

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
    // Keeps only the vertical part of the base velocity, so the flag moves straight up or down and
    // doesn't drift sideways.
    Vector3 LaunchVelocity() const override { return {0, FatalitySatelite::LaunchVelocity().y, 0}; }
    // Doesn't call the base version: the strike only sends him up, and the burst comes later, in
    // Celebrate. That is a routine of its own because this method can't wait.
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
        // Tied to his body, so that the jet goes up with him. It is turned by 90 degrees and
        // doubled in size only if the effect could be made.
        if (Ref<SceneObject> jet = Own(Effect(jetEffectBlueprint, &Body()->Object(), Body()->Position()))) {
            jet->SetLocalScale(Vector3(JET));
            jet->SetAngle(90);
        }
        co_await Seconds(fireworksDelay);
        // The head's position is read after the delay, so the fireworks go off where he has flown
        // to, and before the burst takes him apart.
        Effect(fireworksEffectBlueprint, nullptr, Head()->Position());
        // The times all count from this moment and don't add up: sounds with 0.5 and 1.2 play
        // after 0.5 and 1.2 seconds, not after 0.5 and 1.7. The name is copied, as the lambda runs
        // later.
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

// Money rains on him, ever more of it. He has won! Last comes the suitcase.
class FatalitySuiteCase : public FatalityDumpedSign {
    FIELDS(FatalitySuiteCase, FatalityDumpedSign, fatalitiesBricksBlueprints, moneyFlightEffectBlueprint,
           fatalityDelay, delayBetweenBricks, moneyEffectHeight, effectMultiplier)
protected:
    Routine Play(CollisionInfo blow) override {
        constexpr float CAMERA_HEIGHT = 600;
        Pose("finish_him");
        Frame(CAMERA_HEIGHT);
        // The money runs beside the suitcase's own scene, and neither waits for the other. That
        // the suitcase comes last depends on the delays in the data.
        StartRoutine(RainMoney());
        co_await FatalityDumpedSign::Play(blow);
    }
    void StrikeVictim() override {
        constexpr float SECONDS = 0.6f, SHAKE = 16;
        FatalityDumpedSign::StrikeVictim();
        // Counts from 1, so a multiplier of 3 adds two bursts of gore to what the base strike
        // does, and 1 or less adds none.
        for (int i = 1; i < effectMultiplier; ++i) Gore(Body());
        Effect(moneyFlightEffectBlueprint, nullptr, Body()->Position());
        Shake(SECONDS, SHAKE);
    }

private:
    Routine RainMoney() {
        co_await Seconds(fatalityDelay);
        Effect(moneyFlightEffectBlueprint, nullptr, Body()->Position() + Vector3(0, moneyEffectHeight, 0));
        for (const Ref<FatalityBricks>& shower : fatalitiesBricksBlueprints) {
            // The wait comes before each shower, the first included. With a fatalityDelay of 1 and
            // 0.5 between them, the third one starts at 2.5 seconds.
            co_await Seconds(delayBetweenBricks);
            Shower(shower);
        }
        // He cheers as soon as the last shower has been started, without waiting for it to land.
        // If the list is empty, that is right after the first effect.
        Pose("win");
    }

    std::vector<Ref<FatalityBricks>> fatalitiesBricksBlueprints;  // one after the other
    AssetLink moneyFlightEffectBlueprint;
    float fatalityDelay = 0, delayBetweenBricks = 0, moneyEffectHeight = 0;
    int effectMultiplier = 1;
};
REGISTER(FatalitySuiteCase)
