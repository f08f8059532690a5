/*
 * Two disks with their own way of striking a fighter who is being finished. In a finishing throw,
 * TronDisk gives up its usual colliders and finds the target with bodyCollider as a trigger.
 * EmittedTronDisk flies in waves, calls the victim's fatality manager itself and flies on.
 */
#include "game/IFatalityManager.h"
#include "game/Match.h"
#include "game/characters/Character.h"
#include "game/weapons/kinds/CuttingWeapon.h"
#include "game/weapons/kinds/WavingWeapon.h"
#include "game/world/CameraController.h"
#include "sound/Sounds.h"

// Cuts only the fatality target.
class TronDisk : public CuttingWeapon {
public:
    FIELDS(TronDisk, CuttingWeapon, bodyCollider)
    void Shoot() override {
        CuttingWeapon::Shoot();
        Sounds::StopAudioWithKey(idleSound, 0);
    }
    void OnTriggerBegin(const Contact& contact) override {
        CuttingWeapon::OnTriggerBegin(contact);
        // Outside a finishing throw, the base call above is all that happens.
        if (!isCollideEnabled || !IsFinishingThrow()) return;
        CollisionInfo info = DescribeTriggerHit(bodyCollider, contact.other);
        if (Ref<Character> character = HittableFighter(contact.other)) {
            isCollideEnabled = true;
            CutFatalityTarget(character, info);
        } else if (contact.other->Object().GetAbove<ICollidable>(false)) {
            // Reached when HittableFighter returns null but the other object still belongs to
            // something collidable.
            Collided(info);
        }
    }

protected:
    void SetCollidersEnabled(bool enabled) override {
        // In a finishing throw, the base class gets false whatever the argument is. bodyCollider
        // is switched on after this call, which could otherwise switch it off again.
        CuttingWeapon::SetCollidersEnabled(enabled && !IsFinishingThrow());
        if (!IsFinishingThrow() || !bodyCollider) return;
        bodyCollider->SetEnabled(true);
        bodyCollider->SetTrigger(true);
    }

private:
    Ref<Collider> bodyCollider;
};
REGISTER(TronDisk)

// A small disk, emitted by a larger one. Cuts through the fatality target.
class EmittedTronDisk : public WavingWeapon {
public:
    FIELDS(EmittedTronDisk, WavingWeapon, isTragetForCamera, isInverted)
    EmittedTronDisk() { startAngle = 0; }
    void Shoot() override {
        WavingWeapon::Shoot();
        if (isTragetForCamera && level->IsTurnable())
            level->CameraController->SetTarget(&Object(), {0, 0}, {0, 0}, 0.5f, true);
    }
    Ref<ICollidable> Collided(CollisionInfo& info) override {
        Ref<Character> character = info.otherCollider->Object().GetAbove<Character>(false);
        // This path leaves out WavingWeapon::Collided and all it does at a hit, so the sound is
        // played here.
        if (!character || !character->IsFinishHim) return WavingWeapon::Collided(info);
        Sounds::PlayAudioWithKey(characterHitSound);
        character->FatalityManager()->Cut(info);
        return {};  // it flies on
    }
    void OnWake() override {
        WavingWeapon::OnWake();
        // The sine is multiplied by the amplitude, so the sign mirrors the waves: an offset of 40
        // becomes -40. A second call would turn them back.
        if (isInverted) waveAmplitude = -waveAmplitude;
    }

private:
    bool isTragetForCamera = false;
    bool isInverted = false;  // starts its waves to the other side
};
REGISTER(EmittedTronDisk)
