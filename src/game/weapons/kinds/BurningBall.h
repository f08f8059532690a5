#pragma once
// A ball of fire: rolls on after a hit and leaves flames where it strikes the ground.

#include "game/weapons/WeaponGeneral.h"

class EmittedObject;

class WeaponBurningBall : public WeaponGeneral {
public:
    FIELDS(WeaponBurningBall, WeaponGeneral, meshObj, emittedFireBlueprint, minSpeedForSpawnFire,
           ballCollider)
    Ref<ICollidable> Collided(CollisionInfo& info) override;
    void SetIdleEffectEnabled(bool) override {}
    void UpdateWeapon(float deltaTime) override;
    void ColliderEnable(bool enabled);  // for the scene that moves it
    void OnWake() override;
    void OnEnable() override;
    void OnDisable() override;

protected:
    virtual void PlayGroundCollideSound();

private:
    void SetGroundOnFire(float x);
    std::string meshObj;  // a bone of its drawing
    Ref<EmittedObject> emittedFireBlueprint;
    float minSpeedForSpawnFire = 0;
    Ref<SceneObject> ballCollider;
    std::vector<float> spawnFirePositions;
    float ballRotation = 0;  // degrees that it has rolled in flight
    Connection posed;
};
