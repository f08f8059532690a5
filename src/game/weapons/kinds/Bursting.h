#pragma once
// What bursts where it hits: bombs, bottles, snowballs, melons, eggs and hearts.

#include "game/weapons/WeaponGeneral.h"
#include "utils/AssetLink.h"

// Bursts on the first thing that it hits.
class Grenade : public WeaponGeneral {
public:
    FIELDS(Grenade, WeaponGeneral)
    Ref<ICollidable> Collided(CollisionInfo& info) override;
    virtual void Explode() { FullExplosion(); }
};

// Its fuse hisses; in a victim's mouth it waits.
class JokerGrenade : public Grenade {
public:
    FIELDS(JokerGrenade, Grenade)
    void Shoot() override;
    void Explode() override;
    bool DisableExplode = false;
};

class Snowball : public Grenade {
public:
    FIELDS(Snowball, Grenade)
};

class EmittedHeart : public Grenade {
public:
    FIELDS(EmittedHeart, Grenade)
};

// Turns as it flies.
class Watermelon : public Grenade {
public:
    FIELDS(Watermelon, Grenade, watermelonMesh)
    void Explode() override;
    void UpdateWeapon(float deltaTime) override;
    void OnWake() override;

private:
    Ref<SceneObject> watermelonMesh;
};

// Breaks and spills what its emission holds: drops of acid, or flames.
class AcidBottle : public WeaponGeneral {
public:
    FIELDS(AcidBottle, WeaponGeneral)
    Ref<ICollidable> Collided(CollisionInfo& info) override;
    void OnHitActivation() override;
};

class Molotov : public AcidBottle {
public:
    FIELDS(Molotov, AcidBottle)
};

// Blasts at every bounce, the last time for good.
class DubStepGrenade : public WeaponGeneral {
public:
    FIELDS(DubStepGrenade, WeaponGeneral, reboundQuantity, minReflectStrength, maxReflectStrength)
    Ref<ICollidable> Collided(CollisionInfo& info) override;
    using WeaponGeneral::Activate;
    void Activate(WeaponActivationType type, const Ref<ICollidable>& receiver) override;
    void OnHitActivation() override;
    void UpdateWeapon(float deltaTime) override;
    void OnContactBegin(const Contact& contact) override;

private:
    int reboundQuantity = 0, currentReboundQuantity = 0;
    float minReflectStrength = 500, maxReflectStrength = 1000;  // units a second
    float delayBetweenCollisions = 0;
};

// A tap lights the fuse.
class FireworkArrow : public WeaponGeneral {
public:
    FIELDS(FireworkArrow, WeaponGeneral, activationTimer)
    Ref<ICollidable> Collided(CollisionInfo& info) override;
    void OnTapActivation() override { isActivatedAfterTap = true; }
    void UpdateWeapon(float deltaTime) override;
    void Explode();

private:
    float activationTimer = 0;  // seconds that the fuse burns
    float activationTime = 0;
    bool isActivatedAfterTap = false;
};

// Rings before it bursts; on a body at once.
class Phone : public WeaponGeneral {
public:
    FIELDS(Phone, WeaponGeneral, activationTime)
    Ref<ICollidable> Collided(CollisionInfo& info) override;
    void OnHitActivation() override;
    void OnTimerFinished() override { FullExplosion(); }

private:
    float activationTime = 0;
};

// What a turkey drops.
class EmittedEgg : public WeaponGeneral {
public:
    FIELDS(EmittedEgg, WeaponGeneral, eggExplodeEffectBlueprint, fatalityDelay)
    Ref<ICollidable> Collided(CollisionInfo& info) override;

private:
    AssetLink eggExplodeEffectBlueprint;
    float fatalityDelay = 0;
};

// Bursts before it cuts.
class EmittedFrozenShard : public WeaponGeneral {
public:
    FIELDS(EmittedFrozenShard, WeaponGeneral, minSpeedRelativeDeviation, maxSpeedRelativeDeviation,
           possibleShards)
    void Shoot() override;
    Ref<ICollidable> Collided(CollisionInfo& info) override;
    void OnHitActivation() override { FullExplosion(); }
    void OnEnable() override;

private:
    float minSpeedRelativeDeviation = 1, maxSpeedRelativeDeviation = 1;
    std::vector<Ref<SceneObject>> possibleShards;
};
