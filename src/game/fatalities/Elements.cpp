#include "game/fatalities/Elements.h"

UNNAMED(FatalityElement)
REGISTER(FatalityFreeze)

class FatalityAcid : public FatalityElement {
    FIELDS(FatalityAcid, FatalityElement)
protected:
    Routine Play(CollisionInfo) override {
        Announce();
        Cry("fatality_acid", CharacterVoiceType::ManNormal, "fatality_acid_normal_man");
        co_await Die(FatalityManager::DEATH_ACID, &FatalityEffect::EmitAcidEffect);
    }
};
REGISTER(FatalityAcid)

class FatalityElectricity : public FatalityElement {
    FIELDS(FatalityElectricity, FatalityElement)
protected:
    Routine Play(CollisionInfo) override {
        Announce();
        AudioManager::PlayAudioWithKey("fatality_electricity");
        Victim().StartElectricityEffect();
        co_await Die(FatalityManager::DEATH_SHOCK, &FatalityEffect::EmitShockEffect);
        Victim().StopElectricityEffect(0);
    }
};
REGISTER(FatalityElectricity)

class FatalityFire : public FatalityElement {
    FIELDS(FatalityFire, FatalityElement)
protected:
    Routine Play(CollisionInfo) override {
        AudioManager::PlayAudioWithKey("fatality_fire_start");
        Cry("fatality_fire_main", CharacterVoiceType::ManBeefy, "fatality_fire_beefy_man");
        Cheer();
        Wound();  // scorched from the first moment
        co_await Die(FatalityManager::DEATH_FIRE, &FatalityEffect::EmitFireEffect);
    }
};
REGISTER(FatalityFire)
