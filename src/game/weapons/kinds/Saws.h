#pragma once
// Blades that go on cutting after the first touch.

#include "game/weapons/kinds/CuttingWeapon.h"

class Skeleton;

// Runs through bodies and scrapes over the ground; with the nose down it sticks there.
class Chainsaw : public CuttingWeapon {
public:
    FIELDS(Chainsaw, CuttingWeapon, bladeTrigger, animator)
    Ref<ICollidable> Collided(CollisionInfo& info) override;
    void DriveInto(const Ref<ICollidable>& collidedObject, CollisionInfo& info, float depth) override;
    void OnTriggerBegin(const Contact& contact) override;

protected:
    void SetCollidersEnabled(bool enabled) override;
    // Bites into somebody, or comes out again.
    virtual void SetIsCharacterDamaged(bool damaged);
    virtual void Strike(const Ref<Character>& character, CollisionInfo& info);
    virtual void ScrapeGround();
    virtual void StickInGround();
    Routine StopNextFrame(std::string sound, float fade);

    Ref<Collider> bladeTrigger;
    Ref<Skeleton> animator;
    bool isCharacterDamaged = false;
};

// Sees red at the first bite.
class LumberjackFish : public Chainsaw {
public:
    FIELDS(LumberjackFish, Chainsaw, animationFish, burningEyes)
    void Shoot() override;

protected:
    void SetIsCharacterDamaged(bool damaged) override;
    void Strike(const Ref<Character>& character, CollisionInfo& info) override;
    void ScrapeGround() override;
    void StickInGround() override;

private:
    Ref<Skeleton> animationFish;
    std::string burningEyes;  // a slot of it
    bool wasDamaged = false;
    double lastGroundHitTime = -1;  // game time
};

// Its blade goes out on the ground.
class Lightsaber : public CuttingWeapon {
public:
    FIELDS(Lightsaber, CuttingWeapon, bladeTrigger, blade)
    void Shoot() override;
    void OnWake() override;
    void OnContactBegin(const Contact& contact) override;
    void OnTriggerBegin(const Contact& contact) override;

protected:
    void SetCollidersEnabled(bool enabled) override;

private:
    void SwitchOff();
    Ref<Collider> bladeTrigger;
    std::string blade;  // a bone of its drawing
    bool isBladeActive = true, isCharacterDamaged = false;
};

// Cuts only who waits to be finished off.
class TronDisk : public CuttingWeapon {
public:
    FIELDS(TronDisk, CuttingWeapon, bodyCollider)
    void Shoot() override;
    void OnTriggerBegin(const Contact& contact) override;

protected:
    void SetCollidersEnabled(bool enabled) override;

private:
    Ref<Collider> bodyCollider;
};
