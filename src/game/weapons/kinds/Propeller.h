#pragma once
// What whirls: the propeller hangs in the air for a while when it is tapped, cuts all around it and flies
// back; the boomerang does the same, and bursts some time after it has hit something.

#include "game/weapons/kinds/CuttingWeapon.h"

class Propeller : public CuttingWeapon {
public:
    FIELDS(Propeller, CuttingWeapon, timeIdle, rotationSpeed, rotationDamage, rotationRadius, damageInterval,
           antigravityMultiplier, rotationTrigger)
    void PrepareBeforeShoot(const Ref<Character>& shootCharacter) override;
    void Shoot() override;
    Ref<ICollidable> Collided(CollisionInfo& info) override;
    void DriveInto(const Ref<ICollidable>& collidedObject, CollisionInfo& info, float depth) override;
    void OnTapActivation() override;
    void OnWake() override;
    void OnTriggerBegin(const Contact& contact) override;
    void OnTriggerStay(const Contact& contact) override;

protected:
    void SetCollidersEnabled(bool enabled) override;
    void UpdatePhysicalWeapon(float deltaTime) override;
    virtual void SetCollisionWithCharacter(const Ref<Character>& character, bool enabled);
    virtual void CollideWithCharacter(CollisionInfo& info, const Ref<Character>& character,
                                      const Ref<Collider>& collider);
    virtual void EnableTriggerCollider(const Ref<Collider>& collider) { collider->SetTrigger(true); }
    virtual void OnRotationEnd();
    void EmitHitOn(const Ref<Collider>& collider);

    bool isDelaying = false;  // hangs in the air

private:
    void ApplyRotationDamage(const Ref<Collider>& other);
    void Cut(const Ref<Collider>& own, const Ref<Collider>& other, bool withOthers);

    float timeIdle = 0;        // seconds that it hangs
    float rotationSpeed = 0;   // degrees a second
    float rotationDamage = 0;  // of one cut
    float rotationRadius = 0;
    float damageInterval = 0.2f;  // seconds from cut to cut
    float antigravityMultiplier = 1;
    Ref<CircleCollider> rotationTrigger;
    float damageTime = 0, currentDelay = 0;
    float currentTime = 0;  // grows on the way out; the way back takes as long
    bool rotationDamageEnabled = false, isReturning = false;
    Vector3 delayingVelocity{0};
};

class Boomerang : public Propeller {
public:
    FIELDS(Boomerang, Propeller, activationTime)
    Ref<ICollidable> Collided(CollisionInfo& info) override;
    void DriveInto(const Ref<ICollidable>& collidedObject, CollisionInfo& info, float depth) override;
    void OnTimerFinished() override;

protected:
    void CollideWithCharacter(CollisionInfo& info, const Ref<Character>& character,
                              const Ref<Collider>& collider) override;
    void EnableTriggerCollider(const Ref<Collider>&) override {}

private:
    float activationTime = 0;  // seconds from the hit to the burst
    bool isTicking = false;
};
