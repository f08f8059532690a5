#pragma once
// What a tap keeps in the air: the rocket, the small disks, the gamepad and the probe.

#include "game/weapons/kinds/WaveFlight.h"
#include "game/world/EffectType.h"

class Skeleton;
class CharacterBase;

// Weaves until a tap straightens it out and speeds it up. Bursts.
class Rocket : public WavingWeapon {
public:
    FIELDS(Rocket, WavingWeapon, activatedSpeedMultiplier)
    Ref<ICollidable> Collided(CollisionInfo& info) override;
    void OnTapActivation() override;

protected:
    void UpdateNonPhysicalWeapon(float deltaTime) override;

private:
    float activatedSpeedMultiplier = 1;
    bool isBeingActivated = false;
};

// Sent out by a larger disk. Cuts on while somebody is finished off.
class EmittedTronDisk : public WavingWeapon {
public:
    FIELDS(EmittedTronDisk, WavingWeapon, isTragetForCamera, isInverted)
    EmittedTronDisk() { startAngle = 0; }
    void Shoot() override;
    Ref<ICollidable> Collided(CollisionInfo& info) override;
    void OnWake() override;

private:
    bool isTragetForCamera = false;
    bool isInverted = false;  // begins to the other side
};

// Stops in the air, turns upright and shocks all around it.
class WeaponGamepad : public WeaponGeneral {
public:
    FIELDS(WeaponGamepad, WeaponGeneral, activationDuration, activationAnimation)
    void Init(const Ref<::Level>& newLevel) override;
    Ref<ICollidable> Collided(CollisionInfo& info) override;
    void OnTapActivation() override;
    void UpdateWeapon(float deltaTime) override;
    void StopAllSounds() override;

protected:
    void CheckDisablePhysicalWeapon(float, bool) override {}

private:
    float activationDuration = 0;  // seconds that it hangs
    Ref<Skeleton> activationAnimation;
    float time = -1;       // since the tap
    float startAngle = 0;  // at the tap
    bool isHanging = false;
};

// Glides level, then burns whom it passes with a ray, burst by burst.
class WeaponAlienProbe : public WeaponGeneral {
public:
    FIELDS(WeaponAlienProbe, WeaponGeneral, activationDelay, activatedSpeed, shotDuration, shotsDelay,
           rayDamage, rayScaler, maxShotsCount, fireDuration, upperEffectType, bottomEffectType,
           periodicalDamageType)
    void Shoot() override;
    Ref<ICollidable> Collided(CollisionInfo& info) override;
    void OnTapActivation() override;
    void UpdateWeapon(float deltaTime) override;
    void OnEnable() override;

private:
    void SetIsShooting(bool shooting);
    Vector3 RayStart() const;
    float RayLength() const;
    void BurnAllBelow(float deltaTime);
    void Burn(const Ref<CharacterBase>& character, float deltaTime);

    float activationDelay = 0, activatedSpeed = 0;
    float shotDuration = 0, shotsDelay = 0;  // seconds of a burst, and between two
    float rayDamage = 0;                     // a second
    Ref<SceneObject> rayScaler;
    int maxShotsCount = 5, curShotsCount = 0;
    float fireDuration = 3;
    EffectType upperEffectType = EffectType::None, bottomEffectType = EffectType::None;
    PeriodicalDamageType periodicalDamageType = PeriodicalDamageType::None;

    bool isShooting = false, isPreActivatedDelay = false;
    float currentActionTime = 0, curDelayBetweenPeriodicalDamage = 0;
    float glideSpeed = 0, cruiseSpeed = 0;         // to the right
    std::vector<Ref<Collider>> affectedColliders;  // each part burns once
    Ref<SceneObject> upperEffect, bottomEffect;
};
