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
        After(1, [] { AudioManager::StopAudioWithKey("frozen_spear_fatality_start_2", 0.5f); });
        DeathClip(FatalityManager::DEATH_FREEZE);
        ice = Own(Effect(frostEffectBlueprint, nullptr, Floor()));
        Frame(CAMERA_HEIGHT);
        co_await FatalitySatelite::Play(blow);
    }
    void StrikeVictim() override {
        for (int sound = 1; sound <= 5; ++sound)
            AudioManager::PlayAudioWithKey(Format("frozen_spear_fatality_explode_{0}", sound));
        Scene::Destroy(ice);
        Effect(crackEffectBlueprint, nullptr, Body()->Position());
        FatalitySatelite::StrikeVictim();
    }

private:
    AssetLink frostEffectBlueprint, crackEffectBlueprint;
    Ref<SceneObject> ice;
};
REGISTER(FatalitySubZeroIce)
