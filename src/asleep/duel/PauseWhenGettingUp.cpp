#include "asleep/duel/PauseWhenGettingUp.h"

#include "game/characters/Character.h"
#include "game/characters/CharacterParts.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/world/ParticleUtilities.h"

namespace {

constexpr float SECONDS_UNTIL_RESUMED = 0.5f;

template <class Pauser>
void Listen(Pauser* pauser, void (Pauser::*start)(CharacterBase*), void (Pauser::*end)(CharacterBase*)) {
    CharacterBase::OnGetUpStart.Subscribe(pauser, start);
    CharacterBase::OnGetUpEnd.Subscribe(pauser, end);
}
template <class Pauser>
void StopListening(Pauser* pauser, void (Pauser::*start)(CharacterBase*),
                   void (Pauser::*end)(CharacterBase*)) {
    CharacterBase::OnGetUpStart.Unsubscribe(pauser, start);
    CharacterBase::OnGetUpEnd.Unsubscribe(pauser, end);
}

}  // namespace

// ------------------------------------------------------------------------------------------- on a fighter

REGISTER(PauseParticlesWhenGettingUp)

void PauseParticlesWhenGettingUp::OnEnable() {
    using This = PauseParticlesWhenGettingUp;
    Listen(this, &This::GetUpStart, &This::GetUpEnd);
}

void PauseParticlesWhenGettingUp::OnDisable() {
    using This = PauseParticlesWhenGettingUp;
    StopListening(this, &This::GetUpStart, &This::GetUpEnd);
}

void PauseParticlesWhenGettingUp::OnStart() {
    Ref<SceneObject> parent = Object().Parent();
    if (parent) characterReference = parent->Get<CharacterReferenceHolder>();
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
        particles->destroyWhenDone = true;
        particles->Play();
    });
}

// -------------------------------------------------------------------------------------- on a held weapon

REGISTER(PauseWeaponParticlesWhenGettingUp)

void PauseWeaponParticlesWhenGettingUp::OnEnable() {
    using This = PauseWeaponParticlesWhenGettingUp;
    Listen(this, &This::GetUpStart, &This::GetUpEnd);
}

void PauseWeaponParticlesWhenGettingUp::OnDisable() {
    using This = PauseWeaponParticlesWhenGettingUp;
    StopListening(this, &This::GetUpStart, &This::GetUpEnd);
}

bool PauseWeaponParticlesWhenGettingUp::IsMine(CharacterBase* character) const {
    return particles && characterReference && characterReference->Character() == character;
}

// The weapon came into the hand after this was made.
void PauseWeaponParticlesWhenGettingUp::GetUpStart(CharacterBase* character) {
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
        if (particles) particles->Play(true);
    });
}
