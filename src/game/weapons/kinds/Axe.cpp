/*
 * In a finishing throw the head collider becomes a trigger, so contacts arrive in OnTriggerBegin,
 * which sorts them into fighters, birds and ground and hands them to Strike or Collided. The flag
 * wasPlayerHitInFatality ties the steps together: Strike sets it at the blow that opens a
 * fatality, and from then on ground contacts are ignored and DriveInto only makes the body
 * kinematic. OnEnable clears it for the next use.
 */
#include "game/weapons/kinds/Axe.h"

#include "game/IFatalityManager.h"
#include "game/characters/Character.h"
#include "sound/Sounds.h"

Event<Axe*> Axe::OnFloor;

REGISTER(Axe)

void Axe::OnEnable() {
    CuttingWeapon::OnEnable();
    wasPlayerHitInFatality = false;
}

void Axe::SetCollidersEnabled(bool enabled) {
    // During a finishing throw the colliders stay on even if the caller passes false.
    CuttingWeapon::SetCollidersEnabled(enabled || IsFinishingThrow());
    if (!IsFinishingThrow() || !headCollider) return;
    headCollider->SetTrigger(true);
    SetLayerOfColliders("IgnoreCharacterCollisions", headCollider);
}

void Axe::ColliderEnable(bool enabled) {
    isCollideEnabled = enabled;
    SetCollidersEnabled(enabled);
}

void Axe::OnTriggerBegin(const Contact& contact) {
    if (!isCollideEnabled) return;
    CuttingWeapon::OnTriggerBegin(contact);
    CollisionInfo info = DescribeTriggerHit(headCollider, contact.other);
    const Ref<ICollidable> other = contact.other->Object().GetAbove<ICollidable>(false);
    if (Ref<Character> character = HittableFighter(contact.other)) {
        Strike(character, info);
    } else if (IsBird(other)) {
        Collided(info);
    } else if (IsGround(other) && !wasPlayerHitInFatality) {
        Collided(info);
        OnFloor(this);
    }
}

void Axe::Strike(const Ref<Character>& character, CollisionInfo& info) {
    isCollideEnabled = true;
    if (!character->IsFinishHim) {
        if (!IsFinishingThrow()) Collided(info);  // for BigKnife, whose colliders are triggers after a tap
        return;
    }
    if (weaponMesh) weaponMesh->SetOrder(0);
    // Read before the cut, so that a fatality begun by the cut itself doesn't hide that this blow
    // was the first.
    const bool isFirst = !character->FatalityManager()->ActiveFatality();
    CutFatalityTarget(character, info);
    // The exchange runs only when isFirst holds, so a later blow neither sets the flag nor raises
    // OnFloor again.
    if (!isFirst || std::exchange(wasPlayerHitInFatality, true)) return;
    SetFlightVelocity(Vector3(0));
    OnFloor(this);
}

Ref<ICollidable> Axe::Collided(CollisionInfo& info) {
    Ref<ICollidable> receiver = CuttingWeapon::Collided(info);
    if (IsGround(receiver) || IsBird(receiver) || receiver.As<CharacterBase>())
        Sounds::StopAudioWithKey(idleSound, 0.1f);
    return receiver;
}

// When a finishing scene begins, the weapon stays where it has hit: the scene goes on from there.
void Axe::DriveInto(const Ref<ICollidable>& collidedObject, CollisionInfo& info, float depth) {
    if (wasPlayerHitInFatality)
        CachedRigidbody()->SetKinematic(true);
    else
        CuttingWeapon::DriveInto(collidedObject, info, depth);
}
