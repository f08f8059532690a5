/*
 * Blades that build on the hit handling of CuttingWeapon and add their own reactions. The axe, and
 * the sword and big knife derived from it, use trigger colliders in a finishing throw, so their
 * hits come through OnTriggerBegin and Strike. The kunai and the shovel react in Collided, where
 * the base call returns what was hit, or nothing, and the next steps depend on that. A tap on the
 * big knife or the shovel gives it a new velocity in OnTapActivation.
 */
#include "game/weapons/kinds/Blades.h"

#include "engine/scene/Resources.h"
#include "engine/skeleton/Skeleton.h"
#include "game/characters/Character.h"
#include "game/characters/SkeletonRagdoll.h"
#include "game/fatalities/FatalityManager.h"
#include "game/weapons/Emission.h"
#include "sound/AudioManager.h"

// -------------------------------------------------------------------------------------------------- axes

Event<Axe*> Axe::OnFloor;

REGISTER(Axe)

void Axe::OnEnable() {
    CuttingWeapon::OnEnable();
    wasPlayerHitInFatality = false;
}

void Axe::SetCollidersEnabled(bool enabled) {
    // A finishing throw outweighs a request to switch off: passing false still leaves the
    // colliders on.
    CuttingWeapon::SetCollidersEnabled(enabled || IsFinishing());
    if (!IsFinishing() || !headCollider) return;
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
    CollisionInfo info = TriggerHit(headCollider, contact.other);
    // Fighters are looked for first. The ground counts only until a finishing blow has landed, so
    // touching it afterwards raises no second OnFloor.
    if (Ref<Character> character = Struck(contact.other)) {
        Strike(character, info);
    } else if (IsGround(contact.other->Object().GetAbove<ICollidable>(false)) && !wasPlayerHitInFatality) {
        Collided(info);
        OnFloor(this);
    }
}

void Axe::Strike(const Ref<Character>& character, CollisionInfo& info) {
    isCollideEnabled = true;
    if (!character->IsFinishHim) {
        if (!IsFinishing()) Collided(info);  // a tap has made it a trigger
        return;
    }
    if (weaponMesh) weaponMesh->SetOrder(0);
    const bool isFirst = !character->FatalityManager()->ActiveFatality();
    StrikeFinishHim(character, info);
    // Only the blow that opens the fatality gets past this line. With the flag set, DriveInto
    // makes the body kinematic instead of pushing the blade further in.
    if (!isFirst || std::exchange(wasPlayerHitInFatality, true)) return;
    FlyOn(Vector3(0));
    OnFloor(this);
}

Ref<ICollidable> Axe::Collided(CollisionInfo& info) {
    Ref<ICollidable> receiver = CuttingWeapon::Collided(info);
    if (IsGround(receiver) || IsBird(receiver) || receiver.As<CharacterBase>())
        AudioManager::StopAudioWithKey(idleSound, 0.1f);
    return receiver;
}

// The scene takes it from where its blow has left it.
void Axe::DriveInto(const Ref<ICollidable>& collidedObject, CollisionInfo& info, float depth) {
    if (wasPlayerHitInFatality)
        CachedRigidbody()->SetKinematic(true);
    else
        CuttingWeapon::DriveInto(collidedObject, info, depth);
}

// ------------------------------------------------------------------------------------------ swords, knives

REGISTER(Sword)

void Sword::SetCollidersEnabled(bool enabled) {
    // Skips the version in Axe, which outside a finishing throw would do just the same.
    if (!IsFinishing()) return CuttingWeapon::SetCollidersEnabled(enabled);
    AudioManager::PlayAudioWithKey(characterHitSound);
    for (const Ref<Collider>& collider : Colliders()) {
        // The grip keeps its state in this loop and only changes its layer below. If
        // handleCollider isn't set, nothing is skipped and every collider becomes a trigger.
        if (collider == handleCollider) continue;
        collider->SetEnabled(true);
        collider->SetTrigger(true);
    }
    if (handleCollider) handleCollider->Object().SetLayer("IgnoreCharacterCollisions");
}

REGISTER(BigKnife)

void BigKnife::OnTapActivation() {
    constexpr float FALL = 1000;
    Object().SetAngle(270);
    FlyOn({0, -FALL, 0});
    CachedRigidbody()->SetSpin(0);
    // As triggers, the colliders report to Axe::OnTriggerBegin, and Strike then passes a hit on an
    // ordinary fighter to Collided.
    for (const Ref<Collider>& collider : Colliders()) collider->SetTrigger(true);
}

// -------------------------------------------------------------------------------------------------- kunai

REGISTER(WeaponKunai)

Ref<ICollidable> WeaponKunai::Collided(CollisionInfo& info) {
    Ref<ICollidable> receiver = CuttingWeapon::Collided(info);
    // A collision without a receiver leaves the tap available; only a real hit takes it away.
    if (!receiver) return {};
    LoseTap();
    if (receiver.As<Character>()) StopInteractingWithPlayer();
    return receiver;
}

REGISTER(KunaiUpgrade)

Ref<ICollidable> KunaiUpgrade::Collided(CollisionInfo& info) {
    // Comes before the base call, so the ragdoll starts even when the collision has no receiver.
    if (ragdoll) ragdoll->Activate();
    return WeaponKunai::Collided(info);
}

void KunaiUpgrade::UpdateWeapon(float deltaTime) {
    WeaponKunai::UpdateWeapon(deltaTime);
    // The order of the conditions matters: the exchange is reached only in flight and with a
    // skeleton, so the flag isn't spent too early, and later updates don't start the routine
    // again.
    if (isFlying && animationKunai && !std::exchange(isFlyingAnimation, true)) StartRoutine(OpenScroll());
}

Routine KunaiUpgrade::OpenScroll() {
    animationKunai->Play(0, "idle_static", false);
    co_await Seconds(scrollOpenDelay);
    animationKunai->Play(0, "open", false);
    animationKunai->Queue(0, "idle", true);
}

// ------------------------------------------------------------------------------------------------- shovel

REGISTER(WeaponShovel)

void WeaponShovel::OnTapActivation() {
    isRotateFromDirection = isRotateFromDirectionAfterActivation;
    // Only the direction of the old horizontal speed survives: with an activatedSpeed of 500, a
    // velocity of (-80, 200) becomes (-500, 0). A horizontal speed of exactly 0 counts as
    // leftward.
    FlyOn({velocity.x > 0 ? activatedSpeed : -activatedSpeed, 0, 0});
}

Ref<ICollidable> WeaponShovel::Collided(CollisionInfo& info) {
    Ref<ICollidable> receiver = CuttingWeapon::Collided(info);
    if (receiver.As<CharacterBase>()) StopInteractingWithPlayer();
    if (IsGround(receiver) && CachedEmission()) emission->EmitOnCollision(info.position);
    return receiver;
}
