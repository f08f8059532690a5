#include "game/fatalities/Rockets.h"

#include "game/fatalities/FatalityBase.h"
#include "sound/AudioManager.h"

REGISTER(FatalityRocket)

void FatalityRocket::OnStart() {
    FatalityBrick::OnStart();
    AudioManager::PlayAudioWithKey("rocket_activation");
}

void FatalityRocket::StrikeVictim(const Ref<BoneFollower>&) {
    if (!std::exchange(isExplosionAvailable, false)) return;
    MyScene()->BurstOpen();
    OnExplode();
}

void FatalityRocket::ComeDown(const Contact&) {
    AudioManager::StopAudioWithKey("rocket_activation", 0);
    AudioManager::PlayAudioWithKey("rocket_explosion");
    MyScene()->Effect(brickCollisionEffectBlueprint, nullptr, Position());
    OnShellCollide();
    Object().SetActive(false);
}
