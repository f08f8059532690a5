#pragma once
// Tapped, it becomes a hole that whirls the nearest one round, throws it up and slams it down.

#include "game/weapons/WeaponGeneral.h"
#include "game/weapons/kinds/VictimGrip.h"

class MagicArrow : public WeaponGeneral {
public:
    FIELDS(MagicArrow, WeaponGeneral, rotationTime, activationRadius, rotationVelocity, bodyRotationVelocity,
           pushDownForce, weaponCollider, groundCollisionDamage, velocityPerTurnMoveCharacterUp,
           velocityMoveCharacterUp)
    Ref<ICollidable> Collided(CollisionInfo& info) override;
    void OnTapActivation() override;
    void OnEnable() override;
    void OnDisable() override;
    void OnDestroy() override;

protected:
    void UpdatePhysicalWeapon(float deltaTime) override;
    void CheckDisablePhysicalWeapon(float, bool) override {}

private:
    enum class Deed { None, Whirl, Rise, Fall };
    void OpenHole();
    void VanishIntoHole();
    void Lift(const Ref<CharacterBase>& victim);
    void Whirl(float deltaTime);
    void Rise();
    void CharacterOnGround(CharacterBase* character);

    float rotationTime = 0, activationRadius = 0;
    float rotationVelocity = 0;      // of the whirl, radians a second
    float bodyRotationVelocity = 0;  // of the body about itself, degrees a second
    float pushDownForce = 0;         // units a second
    Ref<Collider> weaponCollider;
    float groundCollisionDamage = 10;
    float velocityPerTurnMoveCharacterUp = 0, velocityMoveCharacterUp = 0;

    Deed deed = Deed::None;
    VictimGrip grip;
    Ref<CharacterBase> fallen;  // whose ground contact is awaited
    float currentRotationTime = 0, rotationRadius = 0, rotationAngle = 0, centriperalVelocity = 0;
    Ref<SceneObject> holeEffect;
    TurnAction work;
};
