#pragma once
// Components on the colliders of a weapon. They decide what a hit with that part does: WeaponDamage does
// damage; one of the WeaponCollider classes makes the weapon bounce off, knock the victim over or stick.

#include "game/HitRecords.h"

class WeaponGeneral;

class WeaponDamage : public Component {
public:
    FIELDS(WeaponDamage, Component, damage)
    // Multiplies the damage in `info` by the field `damage`, and applies it. If one collider has several of
    // these components, each does damage, with the product of all factors so far.
    void OnCollide(CollisionInfo& info, const Ref<ICollidable>& collidedObject);

    float damage = 1;
    int Team = 1;  // of the shooter
};

// The weapon bounces off.
class WeaponCollider : public Component {
public:
    FIELDS(WeaponCollider, Component, shakeDuration, shakeAmplitude)
    virtual void OnCollide(WeaponGeneral& weapon, CollisionInfo& info,
                           const Ref<ICollidable>& collidedObject);

protected:
    void Shake(WeaponGeneral& weapon, const Ref<ICollidable>& collidedObject) const;

    float shakeDuration = 0.5f, shakeAmplitude = 5;
};

// The weapon knocks a fighter over, and passes through all fighters from then on.
class WeaponBowlDownCollider : public WeaponCollider {
public:
    FIELDS(WeaponBowlDownCollider, WeaponCollider, collisionForce, isRollingOn)
    void OnCollide(WeaponGeneral& weapon, CollisionInfo& info,
                   const Ref<ICollidable>& collidedObject) override;
    float CollisionForce() const { return collisionForce; }

protected:
    float collisionForce = 0;  // units per second
    bool isRollingOn = false;  // after a hit; otherwise the weapon drops in front of the victim
};

// The weapon can knock over several fighters, one after another.
class WeaponBowlDownExceptFatalityCollider : public WeaponBowlDownCollider {
public:
    FIELDS(WeaponBowlDownExceptFatalityCollider, WeaponBowlDownCollider)
    void OnCollide(WeaponGeneral& weapon, CollisionInfo& info,
                   const Ref<ICollidable>& collidedObject) override;
};

// The weapon sticks in a fighter if it is fast enough, or else bounces off. In the ground it always sticks.
class WeaponDriveIntoCollider : public WeaponCollider {
public:
    FIELDS(WeaponDriveIntoCollider, WeaponCollider, minSpeedRatio, penetrationDepth)
    void OnCollide(WeaponGeneral& weapon, CollisionInfo& info,
                   const Ref<ICollidable>& collidedObject) override;

private:
    float minSpeedRatio = 0;     // as a fraction of the weapon's top speed
    float penetrationDepth = 0;  // units at full speed
};
