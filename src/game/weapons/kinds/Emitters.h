#pragma once
// What sends out more weapons: by taps, by the ground, or by what it pierces.

#include "game/weapons/Emission.h"
#include "game/weapons/WeaponGeneral.h"

class Skeleton;

// Each tap sends out another small one, a sixth of a turn on.
class Shuriken : public WeaponGeneral {
public:
    FIELDS(Shuriken, WeaponGeneral, maxTapCount, angleBetweenShurikens)
    static void DescribeMore(Class<Shuriken>& c) { c.Method("OnTap", &Shuriken::OnTap); }
    void EmitObjects() override;
    void OnTap();

protected:
    void UpdatePhysicalWeapon(float deltaTime) override;

private:
    int maxTapCount = 6, currentTapCount = 0;
    float angleBetweenShurikens = 60;
};

// Each tap is a shot.
class Shotgun : public WeaponGeneral {
public:
    Shotgun() { isTapClipLooped = false; }
    FIELDS(Shotgun, WeaponGeneral, maxTapCount, bulletSpeed, shootEffectBlueprint)
    static void DescribeMore(Class<Shotgun>& c) { c.Method("OnTap", &Shotgun::OnTap); }
    void EmitObjects() override;
    void OnTap();

private:
    int maxTapCount = 0, currentTapCount = 0;
    float bulletSpeed = 0;
    AssetLink shootEffectBlueprint;
};

// Lets go of its stone, and flies on without.
class Slingshot : public WeaponGeneral {
public:
    FIELDS(Slingshot, WeaponGeneral)
    void EmitObjects() override;
};

// Sheds splinters of ice, and flies on.
class FrozenSpear : public WeaponGeneral {
public:
    FIELDS(FrozenSpear, WeaponGeneral, emissionCount)
    Ref<ICollidable> Collided(CollisionInfo& info) override;
    void EmitObjects() override;

private:
    int emissionCount = 0, currentEmissionCount = 0;
};

// Goes on hurting whom it pierces, and all near.
class Marshmallow : public WeaponGeneral {
public:
    FIELDS(Marshmallow, WeaponGeneral)
    void DriveInto(const Ref<ICollidable>& collidedObject, CollisionInfo& info, float depth) override;

protected:
    void HurtAllNear(bool checkIfAllWeaponsReleased);
};

// The same with a shock. On the ground it bursts into drops.
class JellyFish : public Marshmallow {
public:
    FIELDS(JellyFish, Marshmallow, reflectionSpeed, isExplodeByHit, destroySound)
    Ref<ICollidable> Collided(CollisionInfo& info) override;
    void DriveInto(const Ref<ICollidable>& collidedObject, CollisionInfo& info, float depth) override;
    void EmitObjects() override;
    void UpdateWeapon(float deltaTime) override;

private:
    void Burst();
    float reflectionSpeed = 0;  // of the drops, straight up
    bool isExplodeByHit = false, isStinging = false;
    std::string destroySound;
    float jellyLifeTime = 0;
};

class Octopus : public JellyFish {
public:
    FIELDS(Octopus, JellyFish)
};

// Becomes small ones on the ground.
class LoveArrow : public WeaponGeneral {
public:
    FIELDS(LoveArrow, WeaponGeneral)
    void DriveInto(const Ref<ICollidable>& collidedObject, CollisionInfo& info, float depth) override;
    void OnTapActivation() override;
};

// Lays eggs.
class Turkey : public WeaponGeneral {
public:
    FIELDS(Turkey, WeaponGeneral, eggsCount, eggVelocity, eggAngle, eggsSpawnRoot, trailSpawnRoot,
           turkeyAnimation, activationEffect, trailEffect, fatalityDelay)
    void Shoot() override;
    Ref<ICollidable> Collided(CollisionInfo& info) override;
    void OnTapActivation() override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void AnimationEvent(const std::string& name);
    void Place(const AssetLink& effect, const Ref<SceneObject>& at);

    int eggsCount = 0, currentEggsCount = 0;
    float eggVelocity = 0, eggAngle = 0;
    Ref<SceneObject> eggsSpawnRoot, trailSpawnRoot;
    Ref<Skeleton> turkeyAnimation;
    AssetLink activationEffect, trailEffect;
    float fatalityDelay = 0;
    bool isEggsSpawnActive = false;
    Connection events;
};

// Spills rubbish where it first lands.
class TrashCan : public WeaponGeneral {
public:
    FIELDS(TrashCan, WeaponGeneral, secondsCameraMove, weaponsEmissionPosition)
    void EmitObjects() override;
    void OnContactBegin(const Contact& contact) override;

private:
    Routine LookBackAtTheOthers();
    float secondsCameraMove = 1;
    float weaponsEmissionPosition = 30;  // units above it
    bool isFirstCollision = false;       // has touched something
};

// Some of the blueprints, by chance, the same one several times too.
class EmissionTrashCan : public Emission {
public:
    FIELDS(EmissionTrashCan, Emission, minWeaponCount, maxWeaponCount, maxWeaponSpeed,
           emittedWeaponsDamagePerent)
    using Emission::CreateEmittedObjects;
    void CreateEmittedObjects(const Ref<Level>& level,
                              const std::vector<EmissionSettings>& settings) override;

private:
    int minWeaponCount = 2, maxWeaponCount = 4;
    int maxWeaponSpeed = 1500;
    float emittedWeaponsDamagePerent = 33;
};
