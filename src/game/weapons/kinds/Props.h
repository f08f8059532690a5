#pragma once
// Everyday things, each with one trick of its own.

#include "game/weapons/kinds/CuttingWeapon.h"
#include "utils/AssetLink.h"

class Skeleton;
class SkeletonRagdoll;

// Crumbles on the ground.
class Baguette : public WeaponGeneral {
public:
    FIELDS(Baguette, WeaponGeneral)
    Ref<ICollidable> Collided(CollisionInfo& info) override;
};

// Vanishes in a puff on the ground.
class Cat : public WeaponGeneral {
public:
    FIELDS(Cat, WeaponGeneral)
    void DriveInto(const Ref<ICollidable>& collidedObject, CollisionInfo& info, float depth) override;
};

// The cloth unfolds when it is drawn.
class Flag : public WeaponGeneral {
public:
    FIELDS(Flag, WeaponGeneral, flagMesh)
    void SetIsWeaponVisible(bool visible) override;
    void OnEnable() override;

private:
    void ShowCloth(bool show);
    std::string flagMesh;  // a slot of its drawing
};

// Raises dust where it lands fast.
class Kite : public WeaponGeneral {
public:
    FIELDS(Kite, WeaponGeneral, minVelocityMagnitudeToSpawnEffect, groundLayer, groundCollisionEffect)
    Ref<ICollidable> Collided(CollisionInfo& info) override;

private:
    float minVelocityMagnitudeToSpawnEffect = 0;
    std::string groundLayer = "Ground";
    AssetLink groundCollisionEffect;
};

// A medal on a limp chain.
class Medallion : public WeaponGeneral {
public:
    FIELDS(Medallion, WeaponGeneral, animationMedallion, ragdoll, medalionRigidBody)
    Ref<ICollidable> Collided(CollisionInfo& info) override;
    void Disabled(bool forced) override;
    void UpdateWeapon(float deltaTime) override;

private:
    Ref<Skeleton> animationMedallion;
    Ref<SkeletonRagdoll> ragdoll;
    Ref<RigidBody> medalionRigidBody;
    bool isRagdollActive = false;
};

class Skate : public WeaponGeneral {
public:
    FIELDS(Skate, WeaponGeneral, boardCollider, wheelCollider1, wheelCollider2)

private:
    Ref<Collider> boardCollider, wheelCollider1, wheelCollider2;
};

// Its spikes come out at the first hit.
class SpikySeed : public WeaponGeneral {
public:
    FIELDS(SpikySeed, WeaponGeneral, spikySeedAnimation)
    Ref<ICollidable> Collided(CollisionInfo& info) override;
    void OnEnable() override;

private:
    Ref<Skeleton> spikySeedAnimation;
    bool isFirstCollide = false;
};

// Its trail ends at the first hit.
class Suitcase : public WeaponGeneral {
public:
    FIELDS(Suitcase, WeaponGeneral)
    Ref<ICollidable> Collided(CollisionInfo& info) override;

private:
    bool isTrailActive = true;
};

// Skips over the ground until it comes down with the nose first.
class SwordFish : public WeaponGeneral {
public:
    FIELDS(SwordFish, WeaponGeneral, deltaAngle, minYVelosity, minXVelosity)
    void OnContactBegin(const Contact& contact) override;
    void OnContactEnd(const Contact& contact) override;

private:
    float deltaAngle = 0;  // degrees from straight down
    float minYVelosity = 0, minXVelosity = 0;
    bool isCollided = false;
};

// Its piston goes down when it sticks.
class Syringe : public WeaponGeneral {
public:
    FIELDS(Syringe, WeaponGeneral, piston, pistonTargetPositionX)
    void DriveInto(const Ref<ICollidable>& collidedObject, CollisionInfo& info, float depth) override;
    void UpdateWeapon(float deltaTime) override;

private:
    std::string piston;  // a part of its drawing
    float pistonTargetPositionX = 78;
    float pistonPositionX = 0;
    bool needsToInject = false;
};

// Once it has hit something it slides over the floor, away from its thrower, and throws up whom it meets.
class TurtleShell : public CuttingWeapon {
public:
    FIELDS(TurtleShell, CuttingWeapon, groundSpeed, liftPosition, mainCollider)
    void PrepareBeforeShoot(const Ref<Character>& shootCharacter) override;
    Ref<ICollidable> Collided(CollisionInfo& info) override;
    void Disabled(bool forced) override;
    void OnHitActivation() override;
    void UpdateWeapon(float deltaTime) override;
    void OnContactBegin(const Contact& contact) override;
    void OnContactStay(const Contact& contact) override;
    void OnTriggerBegin(const Contact& contact) override;
    void OnDestroy() override;

protected:
    void UpdatePhysicalWeapon(float deltaTime) override;

private:
    void SetIsRollSoundPlaying(bool playing);
    float groundSpeed = 0, liftPosition = 0;
    Ref<Collider> mainCollider;
    bool isActivate = false, isRollSoundPlaying = false;
    float direction = 1;  // to the right, or -1
    float timeAboveGround = 0;
};
