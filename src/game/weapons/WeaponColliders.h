#pragma once
// What the parts of a weapon do to what they hit. They stand on the weapon's colliders: WeaponDamage hurts,
// and one of the WeaponColliders bounces, knocks over or sticks.

#include "game/HitRecords.h"

class WeaponGeneral;

class WeaponDamage : public Component {
public:
    FIELDS(WeaponDamage, Component, damage)
    // Several parts compound: each one deals the product so far.
    void OnCollide(CollisionInfo& info, const Ref<ICollidable>& collidedObject);

    float damage = 1;
    int Team = 1;  // of the shooter
};

// Bounces back.
class WeaponCollider : public Component {
public:
    FIELDS(WeaponCollider, Component, shakeDuration, shakeAmplitude)
    virtual void OnCollide(WeaponGeneral& weapon, CollisionInfo& info,
                           const Ref<ICollidable>& collidedObject);

protected:
    void Shake(WeaponGeneral& weapon, const Ref<ICollidable>& collidedObject) const;

    float shakeDuration = 0.5f, shakeAmplitude = 5;
};

// Knocks over, and touches nobody else.
class WeaponBowlDownCollider : public WeaponCollider {
public:
    FIELDS(WeaponBowlDownCollider, WeaponCollider, collisionForce, isRollingOn)
    void OnCollide(WeaponGeneral& weapon, CollisionInfo& info,
                   const Ref<ICollidable>& collidedObject) override;
    float CollisionForce() const { return collisionForce; }

protected:
    float collisionForce = 0;  // units a second
    bool isRollingOn = false;  // over the one who lies there, else it drops
};

// Knocks over one after the other.
class WeaponBowlDownExceptFatalityCollider : public WeaponBowlDownCollider {
public:
    FIELDS(WeaponBowlDownExceptFatalityCollider, WeaponBowlDownCollider)
    void OnCollide(WeaponGeneral& weapon, CollisionInfo& info,
                   const Ref<ICollidable>& collidedObject) override;
};

// Sticks when it is fast enough, else bounces back. The ground always takes it in.
class WeaponDriveIntoCollider : public WeaponCollider {
public:
    FIELDS(WeaponDriveIntoCollider, WeaponCollider, minSpeedRatio, penetrationDepth)
    void OnCollide(WeaponGeneral& weapon, CollisionInfo& info,
                   const Ref<ICollidable>& collidedObject) override;

private:
    float minSpeedRatio = 0;     // of the weapon's greatest speed
    float penetrationDepth = 0;  // units at full speed
};
