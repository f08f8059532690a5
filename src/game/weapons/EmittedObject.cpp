/*
 * Flies until it touches a character or the ground or its time runs out, and damages at most one
 * character. Init sets it moving; the contact handlers then end the flight by setting isActivated
 * and removing the colliders. After a landing, UpdateObject keeps looking for characters within
 * reach as long as the effect lives. Activate deals the damage and sets isNeedDestroy, which rules
 * out a second hit. Once the effect has died away, UpdateObject removes the object from the match.
 */
#include "game/weapons/EmittedObject.h"

#include "game/Match.h"
#include "game/characters/Character.h"
#include "game/characters/CharacterDamageHandler.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/weapons/WeaponsInPlay.h"
#include "game/world/Location.h"
#include "game/world/ParticleUtilities.h"

REGISTER(EmittedObject)

void EmittedObject::Init(const Ref<Match>& newLevel, Vector3 velocity) {
    level = newLevel;
    // Held for as long as the object flies; DestroyColliders and RemoveObject release it.
    flight = TurnAction(level, this);
    if (Ref<SceneObject> blueprint = emitEffectBlueprint.GetAsset()) {
        Ref<SceneObject> effect = Scene::Instantiate(blueprint, &Object());
        effect->SetLocalPosition(Vector3(0));
        emitEffect = effect->Get<ParticleSystemHandler>();
    }
    // Copied once, so the weapon type must be set before Init.
    damageInfo.weaponType = weaponType;
    if (Ref<RigidBody> body = Get<RigidBody>()) body->SetVelocity(velocity);
}

// ------------------------------------------------------------------------------------------------ contacts

void EmittedObject::OnContactBegin(const Contact& contact) {
    if (isActivated) return;
    Ref<ICollidable> receiver = contact.other->Object().GetAbove<ICollidable>();
    if (IsGround(receiver))
        OnGroundCollided(contact.other, contact.point);
    else
        TouchCharacter(receiver.As<CharacterBase>(), contact.other);
}

// If the object starts inside a body, OnContactBegin comes during characterCollisionDelay and is ignored. So
// a contact that lasts counts, too.
void EmittedObject::OnContactStay(const Contact& contact) {
    if (!isActivated) TouchCharacter(contact.other->Object().GetAbove<CharacterBase>(), contact.other);
}

void EmittedObject::OnTriggerBegin(const Contact& contact) {
    if (!isActivated)
        TouchCharacter(contact.other->Object().GetAbove<ICollidable>().As<CharacterBase>(), contact.other);
}

void EmittedObject::TouchCharacter(const Ref<CharacterBase>& character, const Ref<Collider>& collider) {
    // The delay keeps the object from hitting a body it starts in. With a delay of 0.2, a contact
    // at 0.1 is ignored, and one that still lasts at 0.3 counts.
    if (!character || lifeTime <= characterCollisionDelay) return;
    // Must be set before Activate, which does nothing while the flag is false.
    isActivated = true;
    Activate(character, collider);
    if (emitEffect) emitEffect->Clear();  // from now on the body shows an effect of its own
    DestroyColliders();
}

void EmittedObject::OnGroundCollided(const Ref<Collider>&, Vector3 position) {
    // Takes x from the contact but the height from the floor at that x, so the object rests on the
    // floor even if the contact point is a little off.
    Object().SetPosition({position.x, level->Location()->GetPositionOnFloor(position.x).y, 0});
    AffectAtPosition(Flat(position));
}

void EmittedObject::AffectAtPosition(Vector2 position) {
    Object().SetLayer("Character");
    // Set before the search, as the damage goes through Activate, which checks it.
    isActivated = true;
    AffectCharacters(Vector3(position, 0), emitRadius);
    DestroyColliders();
}

void EmittedObject::DestroyColliders() {
    Scene::Destroy(Ref<Component>(objectCollider));
    Scene::Destroy(Ref<Component>(Get<RigidBody>()));
    flight.Release();
}

// -------------------------------------------------------------------------------------------------- damage

void EmittedObject::AffectCharacters(Vector3 position, float radius) {
    // Until all weapons are released nobody is harmed. An object lying on the ground tries again
    // with each update.
    if (!level->IsAllWeaponsReleased()) return;
    for (const Ref<Character>& character : level->AliveTargets())
        AffectCharacter(character, position, radius);
}

void EmittedObject::AffectCharacter(const Ref<CharacterBase>& character, Vector3 position, float radius) {
    if (!character || !character->RootRigidBody()) return;
    const std::vector<Ref<Collider>> touched = character->AffectedObjects(position, radius);
    // One touched collider is enough, and the first in the list takes the damage.
    if (!touched.empty()) Activate(character, touched.front());
}

void EmittedObject::Activate(const Ref<CharacterBase>& character, const Ref<Collider>& collider) {
    // The second condition limits the damage to one character: if two stand within the radius, the
    // first in the list of targets takes it.
    if (!isActivated || isNeedDestroy) return;
    if (Ref<CharacterDamageHandler> handler = character->DamageHandler())
        handler->AddDamage(damageInfo, collider);
    // Only stops the effect. UpdateObject waits until it is no longer alive before it removes the
    // object.
    if (emitEffect) emitEffect->Stop();
    isNeedDestroy = true;
}

// ---------------------------------------------------------------------------------------------------- life

void EmittedObject::UpdateObject(float deltaTime) {
    constexpr float LONGEST_FLIGHT = 5;
    lifeTime += deltaTime;
    // An object that has met nothing for more than 5 seconds ends its flight as if it had landed,
    // so that it can't hold up the match by flying on.
    if (lifeTime > LONGEST_FLIGHT && !isActivated && !isNeedDestroy) {
        isActivated = true;
        if (emitEffect) emitEffect->Stop();
        DestroyColliders();
    }
    if (!isActivated && !isNeedDestroy) return;
    // Without an effect there is nothing to wait for, so the object goes in the first update after
    // its flight ends.
    if (!emitEffect || !emitEffect->IsAlive()) return level->inPlay.RemoveEmittedObject(this);
    AffectCharacters(Position(), emitRadius);
}

void EmittedObject::RemoveObject() {
    // If damage has been dealt, Activate has already stopped the effect. Setting isNeedDestroy
    // prevents any later damage and lets UpdateObject finish the removal.
    if (!isNeedDestroy && emitEffect) emitEffect->Stop();
    isNeedDestroy = true;
    flight.Release();
}
