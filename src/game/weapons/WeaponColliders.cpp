#include "game/weapons/WeaponColliders.h"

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

void WeaponDamage::Describe(Class<WeaponDamage>& c) {
    c.Extends<Component>();
    c.Field("damage", &WeaponDamage::damage);
}
REGISTER(WeaponDamage)

void WeaponDamage::OnCollide(CollisionInfo& info, const Ref<ICollidable>& collidedObject) {
    info.damage *= damage;
    collidedObject->ApplyDamage(info);
}

// ------------------------------------------------------------------------------------------------- bounces

void WeaponCollider::Describe(Class<WeaponCollider>& c) {
    c.Extends<Component>();
    c.Field("shakeDuration", &WeaponCollider::shakeDuration);
    c.Field("shakeAmplitude", &WeaponCollider::shakeAmplitude);
}
REGISTER(WeaponCollider)

void WeaponCollider::Shake(WeaponGeneral& weapon, const Ref<ICollidable>& collidedObject) const {
    if (shakeDuration > 0 && collidedObject.As<CharacterBase>())
        weapon.GetLevel()->CameraController->ApplyShakeWithDuration(shakeDuration, shakeAmplitude, false);
}

void WeaponCollider::OnCollide(WeaponGeneral& weapon, CollisionInfo& info,
                               const Ref<ICollidable>& collidedObject) {
    if (!collidedObject) return;
    Shake(weapon, collidedObject);
    if (!IsBody(collidedObject)) return;
    // The solver has thrown it back already, in its own way: what counts is how it came.
    const Vector3 came = weapon.Velocity();
    weapon.SetVelocity({-came.x * weapon.Bounciness(), came.y, came.z});
    if (!weapon.IsPhysical()) return weapon.TumbleDown();
    weapon.CachedRigidbody()->SetVelocity(weapon.Velocity());
    EmitHit(weapon, info);
}

// --------------------------------------------------------------------------------------------- knocks over

void WeaponBowlDownCollider::Describe(Class<WeaponBowlDownCollider>& c) {
    c.Extends<WeaponCollider>();
    c.Field("collisionForce", &WeaponBowlDownCollider::collisionForce);
}
REGISTER(WeaponBowlDownCollider)

void WeaponBowlDownCollider::OnCollide(WeaponGeneral& weapon, CollisionInfo& info,
                                       const Ref<ICollidable>& collidedObject) {
    if (!collidedObject) return;
    if (!info.otherCollider->Get<WeaponCollider>())
        collidedObject->ApplyForce(collisionForce, ForceMode::VelocityChange, info);
    Shake(weapon, collidedObject);
    if (!IsBody(collidedObject)) return;
    EmitHit(weapon, info);
    weapon.StopInteractingWithPlayer();
}

void WeaponBowlDownExceptFatalityCollider::Describe(Class<WeaponBowlDownExceptFatalityCollider>& c) {
    c.Extends<WeaponBowlDownCollider>();
}
REGISTER(WeaponBowlDownExceptFatalityCollider)

void WeaponBowlDownExceptFatalityCollider::OnCollide(WeaponGeneral& weapon, CollisionInfo& info,
                                                     const Ref<ICollidable>& collidedObject) {
    if (!collidedObject) return;
    collidedObject->ApplyForce(collisionForce, ForceMode::VelocityChange, info);
    Shake(weapon, collidedObject);
    Ref<CharacterBase> character = collidedObject.As<CharacterBase>();
    if (IsBird(collidedObject) || (character && !character->IsFinishHim)) EmitHit(weapon, info);
}

// -------------------------------------------------------------------------------------------------- sticks

void WeaponDriveIntoCollider::Describe(Class<WeaponDriveIntoCollider>& c) {
    c.Extends<WeaponCollider>();
    c.Field("minSpeedRatio", &WeaponDriveIntoCollider::minSpeedRatio);
    c.Field("penetrationDepth", &WeaponDriveIntoCollider::penetrationDepth);
}
REGISTER(WeaponDriveIntoCollider)

void WeaponDriveIntoCollider::OnCollide(WeaponGeneral& weapon, CollisionInfo& info,
                                        const Ref<ICollidable>& collidedObject) {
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
