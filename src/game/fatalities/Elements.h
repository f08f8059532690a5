#pragma once
// Scenes in which fire, acid, lightning or ice kills the victim, until nothing is left of him.

#include "game/fatalities/FatalityBase.h"
#include "sound/Sounds.h"

class FatalityElement : public FatalityBase {
    FIELDS(FatalityElement, FatalityBase, boneSystems)
protected:
    using Emit = void (FatalityEffect::*)(CharacterType, const Ref<SceneObject>&, Vector3, float);

    void Cry(const char* sound, CharacterVoiceType voice, const char* cry) {
        Sounds::PlayAudioWithKey(sound);
        if (Victim().CharacterVoiceType() == voice) Sounds::PlayAudioWithKey(cry);
    }
    void Show(Emit emit) {
        if (Ref<FatalityEffect> effects = Effects())
            ((*effects).*emit)(Victim().CharacterType(), &Object(),
                               Manager().CharacterAnimation()->Position(), Object().Angle());
    }
    // Plays the death animation. Shortly before it ends, shows the element's effect and hides the body.
    Routine Die(const char* clip, Emit emit) {
        constexpr float BEFORE_CLIP_ENDS = 0.2f, BRISK = 1.3f;
        AddBoneEffects(boneSystems);
        Manager().CharacterAnimation()->speed = BRISK;
        co_await Seconds(PlayDeath(clip) / BRISK - BEFORE_CLIP_ENDS);
        Manager().CharacterAnimation()->speed = 1;
        Show(emit);
        HideBody();
        GoLimp();
        Wound();
    }

    std::vector<BoneParticleSystem> boneSystems;
};

// The victim freezes, stands for a moment, and shatters. If there are boneSystems, the scene's time starts
// when he is frozen through.
class FatalityFreeze : public FatalityElement {
    FIELDS(FatalityFreeze, FatalityElement, freezeExplodeDelay)
protected:
    Routine Play(CollisionInfo) override {
        PlayDrum();
        Sounds::PlayAudioWithKey("frozen_spear_fatality_start_1");
        Sounds::PlayAudioWithKey("frozen_spear_fatality_start_2");
        PlayDeath(FatalityManager::DEATH_FREEZE);
        AddBoneEffects(boneSystems);
        // Freezing takes as long as the animation of death by grenade.
        const float seconds = Manager().CharacterAnimation()->DurationOf(FatalityManager::DEATH_GRENADE);
        if (!owned.empty()) currentTime = time + seconds;
        co_await Seconds(1);
        Sounds::StopAudioWithKey("frozen_spear_fatality_start_2", 0.5f);
        co_await Seconds(seconds - 1);
        Sounds::PlayAudioWithKey("frozen_spear_fatality_freeze");
        Show(&FatalityEffect::EmitFreezeEffect);
        co_await Seconds(freezeExplodeDelay);
        PlayShatterSounds();
        Cheer();
        GoLimp();
        HideBody();
    }

private:
    float freezeExplodeDelay = 1;
};

class FatalityAcid : public FatalityElement {
    FIELDS(FatalityAcid, FatalityElement)
protected:
    Routine Play(CollisionInfo) override {
        PlayDrum();
        Cheer();
        Cry("fatality_acid", CharacterVoiceType::ManNormal, "fatality_acid_normal_man");
        co_await Die(FatalityManager::DEATH_ACID, &FatalityEffect::EmitAcidEffect);
    }
};

class FatalityElectricity : public FatalityElement {
    FIELDS(FatalityElectricity, FatalityElement)
protected:
    Routine Play(CollisionInfo) override {
        PlayDrum();
        Cheer();
        Sounds::PlayAudioWithKey("fatality_electricity");
        Victim().StartElectricityEffect();
        co_await Die(FatalityManager::DEATH_SHOCK, &FatalityEffect::EmitShockEffect);
        Victim().StopElectricityEffect(0);
    }
};

class FatalityFire : public FatalityElement {
    FIELDS(FatalityFire, FatalityElement)
protected:
    Routine Play(CollisionInfo) override {
        Sounds::PlayAudioWithKey("fatality_fire_start");
        Cry("fatality_fire_main", CharacterVoiceType::ManBeefy, "fatality_fire_beefy_man");
        Cheer();
        Wound();  // scorched from the first moment
        co_await Die(FatalityManager::DEATH_FIRE, &FatalityEffect::EmitFireEffect);
    }
};
