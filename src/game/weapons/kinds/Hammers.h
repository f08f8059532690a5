#pragma once
// The thunder hammer and what is built like it: a tap changes the flight, and the next hit is a blast.

#include "game/weapons/kinds/CuttingWeapon.h"
#include "utils/AssetLink.h"

class Skeleton;

// Tapped, it plunges and strikes the ground with lightning.
class Mjolnir : public CuttingWeapon {
public:
    FIELDS(Mjolnir, CuttingWeapon, headCollider, destroyByExplode)
    Ref<ICollidable> Collided(CollisionInfo& info) override;
    void OnTapActivation() override;
    void OnHitActivation() override;
    void OnTriggerBegin(const Contact& contact) override;
    Vector3 BlastPosition() override;

protected:
    virtual void OnHit(const Ref<ICollidable>& receiver);
    virtual void OnExplode(float radius);  // everybody near gets a shock
    void Blast();                          // once; it lies where it is, unless the blast takes it along

    Ref<Collider> headCollider;
    bool destroyByExplode = false;

private:
    bool explodeDamageWasDone = false, isCharacterCollided = false;
};

// Tapped, it flies straight on. It bounces some times before it bursts, but never off a body.
class NyanCat : public Mjolnir {
public:
    FIELDS(NyanCat, Mjolnir, reboundQuantity, minSpeed)
    void SetIsWeaponVisible(bool visible) override;
    Ref<ICollidable> Collided(CollisionInfo& info) override;
    using Mjolnir::Activate;
    void Activate(WeaponActivationType type, const Ref<ICollidable>& receiver) override;
    void OnTapActivation() override;
    void OnHitActivation() override;
    void OnTriggerBegin(const Contact&) override {}

protected:
    void OnHit(const Ref<ICollidable>&) override {}
    void OnExplode(float) override {}
    virtual void CreateSoundPlay();
    virtual void ExplosionSoundPlay();

private:
    int reboundQuantity = 0, currentReboundQuantity = 0;
    int minSpeed = 1000;
};

// A silent one that runs on level.
class Dog : public NyanCat {
public:
    FIELDS(Dog, NyanCat, activatedSpeed)
    void OnTapActivation() override;

protected:
    void CreateSoundPlay() override {}
    void ExplosionSoundPlay() override {}

private:
    float activatedSpeed = 0;
};

// Wheels through the air; tapped, twice as fast and straight.
class Shield : public Mjolnir {
public:
    FIELDS(Shield, Mjolnir)
    Ref<ICollidable> Collided(CollisionInfo& info) override;
    using Mjolnir::Activate;
    void Activate(WeaponActivationType type, const Ref<ICollidable>& receiver) override;
    void OnTapActivation() override;
    void UpdateWeapon(float deltaTime) override;
    void OnWake() override;
};

// Flies with a rocket on its back. In its finishing scene it takes the victim along.
class Raccoon : public Mjolnir {
public:
    FIELDS(Raccoon, Mjolnir, raccoonAnimation, preFatalityAnimationName, fatalityAnimationName,
           flyAnimationName, rocketFlyAnimationName, springJointRoot, springJointSecondRoot, tailTransform,
           fatalityExplodeEffect, fatalityTrailEffect, activationEffect)
    static std::function<void()> OnRaccoonExplode;

    void Shoot() override;
    Ref<ICollidable> Collided(CollisionInfo& info) override;
    using Mjolnir::Activate;
    void Activate(WeaponActivationType type, const Ref<ICollidable>& receiver) override;
    void OnTapActivation() override;
    void OnTriggerBegin(const Contact&) override {}

    void EnablePreFatalityAnimation();
    void EnableFatalityAnimation();
    Ref<RigidBody> SpringJointRoot() { return Anchor(springJointRoot); }
    Ref<RigidBody> SpringJointSecondRoot() { return Anchor(springJointSecondRoot); }

    void OnEnable() override;
    void OnDisable() override;

protected:
    void OnHit(const Ref<ICollidable>&) override {}
    void OnExplode(float) override {}

private:
    void AnimationEvent(const std::string& name);
    Ref<RigidBody> Anchor(const Ref<SceneObject>& object);
    static void Place(const AssetLink& effect, const Ref<SceneObject>& parent, Vector3 position);

    Ref<Skeleton> raccoonAnimation;
    std::string preFatalityAnimationName, fatalityAnimationName, flyAnimationName, rocketFlyAnimationName;
    Ref<SceneObject> springJointRoot, springJointSecondRoot, tailTransform;
    AssetLink fatalityExplodeEffect, fatalityTrailEffect, activationEffect;
    Connection events;
};
