/*
 * Carries out what a hit does to the victim and to the weapon. WeaponDamage scales the damage in
 * the shared CollisionInfo and applies it, while the collider classes push the victim and change
 * the weapon's own motion. They share Shake, and IsBody separates fighters and birds from
 * everything else, such as the ground. The sticking collider falls back on the plain bounce when
 * the weapon is too slow.
 */
#include "game/weapons/WeaponColliders.h"

#include "game/Match.h"
#include "game/characters/CharacterBase.h"
#include "game/weapons/Emission.h"
#include "game/weapons/WeaponGeneral.h"
#include "game/world/CameraController.h"

namespace {

bool IsBody(const Ref<ICollidable>& receiver) {
    return receiver.As<CharacterBase>() || IsBird(receiver);
}

void EmitHit(WeaponGeneral& weapon, const CollisionInfo& info) {
    if (Ref<Emission> emission = weapon.CachedEmission())
        emission->EmitOnHit(info.position, &info.otherCollider->Object());
}

}  // namespace

REGISTER(WeaponDamage)

void WeaponDamage::OnCollide(CollisionInfo& info, const Ref<ICollidable>& collidedObject) {
    // The record itself is changed, so factors add up: a part of 25 with components of 2 and 1.5
    // costs 50 at the first and 75 at the second.
    info.damage.part *= damage;
    collidedObject->ApplyDamage(info);
}

// -------------------------------------------------------------------------------------------- bouncing off

REGISTER(WeaponCollider)

void WeaponCollider::Shake(WeaponGeneral& weapon, const Ref<ICollidable>& collidedObject) const {
    if (shakeDuration > 0 && collidedObject.As<CharacterBase>())
        weapon.GetLevel()->CameraController->ApplyShakeWithDuration(shakeDuration, shakeAmplitude);
}

void WeaponCollider::OnCollide(WeaponGeneral& weapon, CollisionInfo& info,
                               const Ref<ICollidable>& collidedObject) {
    if (!collidedObject) return;
    Shake(weapon, collidedObject);
    if (!IsBody(collidedObject)) return;
    weapon.EndTrails();
    // The solver has already changed the body's velocity. Velocity() still returns the one before the
    // contact.
    const Vector3 came = weapon.Velocity();
    // Only x is turned round: with a bounciness of 0.5, (600, -200) becomes (-300, -200). A weapon
    // that isn't physical then tumbles down without the hit effect.
    weapon.SetVelocity({-came.x * weapon.Bounciness(), came.y, came.z});
    if (!weapon.IsPhysical()) return weapon.TumbleDown();
    // Overwrites the solver's result with the bounce worked out above.
    weapon.CachedRigidbody()->SetVelocity(weapon.Velocity());
    EmitHit(weapon, info);
}

// ------------------------------------------------------------------------------------------- knocking over

REGISTER(WeaponBowlDownCollider)

void WeaponBowlDownCollider::OnCollide(WeaponGeneral& weapon, CollisionInfo& info,
                                       const Ref<ICollidable>& collidedObject) {
    if (!collidedObject) return;
    // Another weapon's collider gets no push.
    if (!info.otherCollider->Get<WeaponCollider>())
        collidedObject->ApplyForce(collisionForce, ForceMode::VelocityChange, info);
    Shake(weapon, collidedObject);
    if (!IsBody(collidedObject)) return;
    EmitHit(weapon, info);
    weapon.EndTrails();
    weapon.StopInteractingWithPlayer();
    // The weapon has passed its force on to the body, so it bounces back a little and drops in front of it.
    constexpr float LEFT = 0.2f, HOP = 120;
    // In these cases the weapon keeps its velocity. Otherwise it hops back: an x speed of 500
    // becomes -100, with 120 upwards.
    Ref<CharacterBase> character = collidedObject.As<CharacterBase>();
    if (isRollingOn || weapon.IsActivated() || !weapon.IsPhysical() || (character && character->IsFinishHim))
        return;
    weapon.SetFlightVelocity({-LEFT * weapon.Velocity().x, HOP, 0});
}

REGISTER(WeaponBowlDownExceptFatalityCollider)

void WeaponBowlDownExceptFatalityCollider::OnCollide(WeaponGeneral& weapon, CollisionInfo& info,
                                                     const Ref<ICollidable>& collidedObject) {
    if (!collidedObject) return;
    // The weapon's velocity is left alone and it goes on interacting with fighters, so it can
    // reach the next one. A fighter in the IsFinishHim state is pushed too, but without the hit
    // effect.
    collidedObject->ApplyForce(collisionForce, ForceMode::VelocityChange, info);
    Shake(weapon, collidedObject);
    Ref<CharacterBase> character = collidedObject.As<CharacterBase>();
    if (IsBird(collidedObject) || (character && !character->IsFinishHim)) EmitHit(weapon, info);
}

// ------------------------------------------------------------------------------------------------ sticking

REGISTER(WeaponDriveIntoCollider)

void WeaponDriveIntoCollider::OnCollide(WeaponGeneral& weapon, CollisionInfo& info,
                                        const Ref<ICollidable>& collidedObject) {
    // With minSpeedRatio 0.4, a weapon at 0.3 of its top speed bounces off a fighter. Birds and
    // the ground are not subject to this test.
    if (collidedObject.As<CharacterBase>() && weapon.SpeedRatio() < minSpeedRatio) {
        weapon.SetIsRotateFromDirection(false);
        return WeaponCollider::OnCollide(weapon, info, collidedObject);
    }
    Shake(weapon, collidedObject);
    weapon.DriveInto(collidedObject, info, penetrationDepth);
    if (!IsBody(collidedObject)) return;
    if (Ref<Emission> emission = weapon.CachedEmission())
        emission->EmitOnHitDriveInto(info.position, &info.otherCollider->Object());
}
