/*
 * Stops effects when their fighter starts to get up, and plays them again half a second after he
 * is up. The events come for every fighter, so both classes keep a holder that names their own and
 * compare it in IsMine; without an effect or a holder they ignore the event. The first class looks
 * for its holder once, in OnStart, the second when a getting up starts.
 */
#include "asleep/duel/PauseWhenGettingUp.h"

#include "game/characters/Character.h"
#include "game/characters/CharacterParts.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/world/ParticleUtilities.h"

static constexpr float SECONDS_UNTIL_RESUMED = 0.5f;

// ------------------------------------------------------------------------------------------- on a fighter

REGISTER(PauseParticlesWhenGettingUp)

void PauseParticlesWhenGettingUp::OnEnable() {
    Hear(CharacterBase::OnGetUpStart, &PauseParticlesWhenGettingUp::GetUpStart);
    Hear(CharacterBase::OnGetUpEnd, &PauseParticlesWhenGettingUp::GetUpEnd);
}

void PauseParticlesWhenGettingUp::OnStart() {
    Ref<SceneObject> parent = Object().Parent();
    if (parent) characterReference = parent->Get<CharacterReferenceHolder>();
    // One above the order of the skeleton: 7 there gives 8 here.
    if (characterReference && characterReference->Character() && particles)
        particles->SetOrder(characterReference->Character()->SkeletonAnimation()->Order() + 1);
}

bool PauseParticlesWhenGettingUp::IsMine(CharacterBase* character) const {
    return particles && characterReference && characterReference->Character() == character;
}

void PauseParticlesWhenGettingUp::GetUpStart(CharacterBase* character) {
    if (IsMine(character)) particles->StopAndClear();
}

void PauseParticlesWhenGettingUp::GetUpEnd(CharacterBase* character) {
    if (!IsMine(character)) return;
    StartRoutine([this]() -> Routine {
        co_await Seconds(SECONDS_UNTIL_RESUMED);
        if (!particles) co_return;
        // Set before Play, so that it already holds for the resumed run.
        particles->destroyWhenDone = true;
        particles->Play();
    });
}

// -------------------------------------------------------------------------------------- on a held weapon

REGISTER(PauseWeaponParticlesWhenGettingUp)

void PauseWeaponParticlesWhenGettingUp::OnEnable() {
    Hear(CharacterBase::OnGetUpStart, &PauseWeaponParticlesWhenGettingUp::GetUpStart);
    Hear(CharacterBase::OnGetUpEnd, &PauseWeaponParticlesWhenGettingUp::GetUpEnd);
}

bool PauseWeaponParticlesWhenGettingUp::IsMine(CharacterBase* character) const {
    return particles && characterReference && characterReference->Character() == character;
}

// The weapon came into the hand after this was made.
void PauseWeaponParticlesWhenGettingUp::GetUpStart(CharacterBase* character) {
    // Tried again at each start until a holder is found, which is then kept. GetUpEnd doesn't look
    // for one, so it resumes nothing before a start has found it.
    if (!characterReference)
        if (Ref<WeaponGeneral> weapon = Object().GetAbove<WeaponGeneral>())
            characterReference = weapon->Object().GetAbove<CharacterReferenceHolder>();
    if (!IsMine(character)) return;
    particles->Pause();
    particles->Clear();
}

void PauseWeaponParticlesWhenGettingUp::GetUpEnd(CharacterBase* character) {
    if (!IsMine(character)) return;
    StartRoutine([this]() -> Routine {
        co_await Seconds(SECONDS_UNTIL_RESUMED);
        // Looked at again, because half a second has passed since IsMine saw it.
        if (particles) particles->Play(true);
    });
}
