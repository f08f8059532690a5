/*
 * Makes a rocket sound from its start, explode at its first contact, and burst the victim only if
 * no rocket of the scene has done so yet.
 */
#include "game/fatalities/Rockets.h"

#include "game/fatalities/FatalityBase.h"
#include "sound/Sounds.h"

REGISTER(FatalityRocket)

void FatalityRocket::OnStart() {
    FatalityBrick::OnStart();
    Sounds::PlayAudioWithKey("rocket_activation");
}

void FatalityRocket::StrikeVictim(const Ref<BoneFollower>&) {
    // `true` includes inactive ones: rockets that have exploded are only hidden.
    for (const Ref<FatalityRocket>& one : MyScene()->Object().GetAllBelow<FatalityRocket>(true))
        if (one->hasBurstVictim) return;
    hasBurstVictim = true;
    MyScene()->BurstOpen();
    OnExplode();
}

void FatalityRocket::OnFirstContact(const Contact&) {
    Sounds::StopAudioWithKey("rocket_activation", 0);
    Sounds::PlayAudioWithKey("rocket_explosion");
    MyScene()->Effect(brickCollisionEffectBlueprint, nullptr, Position());
    OnShellCollide();
    // Hidden rather than destroyed, since StrikeVictim still has to find hasBurstVictim on rockets
    // that have exploded.
    Object().SetActive(false);
}
