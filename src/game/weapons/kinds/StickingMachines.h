#pragma once
// The jackhammer and the trident: what sticks in its victim and works there, until it blasts him up.

#include "game/weapons/WeaponGeneral.h"

class CharacterBase;
class Skeleton;

// Sticks, and blasts from below some time later.
class StickingMachine : public WeaponGeneral {
public:
    FIELDS(StickingMachine, WeaponGeneral, forceFountain, damageFountain, radiusFountain, activationTimer)
    Ref<ICollidable> Collided(CollisionInfo& info) override;
    void OnDestroy() override;

protected:
    virtual void WorkOn(const Ref<CharacterBase>& character) = 0;
    virtual void Finish(const Ref<CharacterBase>& character, CollisionInfo& info) = 0;
    virtual void Miss() {}
    void Blast(float force, float minForce, bool isDelayed = false, float delay = 0);

    float forceFountain = 0, damageFountain = 0, radiusFountain = 0;
    float activationTimer = 0;  // seconds until it begins
    Ref<CharacterBase> currentCharacter;
    TurnAction work;
};

// Shakes its victim up and down before.
class Jackhammer : public StickingMachine {
public:
    FIELDS(Jackhammer, StickingMachine, joltFrequency, joltCount, joltForce, skeletonAnimation)
    void UpdateWeapon(float deltaTime) override;

protected:
    void WorkOn(const Ref<CharacterBase>& character) override;
    void Finish(const Ref<CharacterBase>& character, CollisionInfo& info) override;
    void Miss() override;

private:
    void Jolt(int number);
    int joltFrequency = 0;  // a second
    int joltCount = 0, currentJoltNumber = 0;
    float joltForce = 0;
    Ref<Skeleton> skeletonAnimation;
    bool isJolting = false;
    float timer = 0;
};

// Raises a fountain under it.
class Trident : public StickingMachine {
public:
    FIELDS(Trident, StickingMachine, timeFountain, minForceFountain, fatalityDelay)
    void OnHitActivation() override { isTimerActivate = true; }
    void UpdateWeapon(float deltaTime) override;

protected:
    void WorkOn(const Ref<CharacterBase>& character) override;
    void Finish(const Ref<CharacterBase>& character, CollisionInfo& info) override;

private:
    void RaiseFountain();
    float timeFountain = 0, minForceFountain = 0.3f, fatalityDelay = 2;
    bool isTimerActivate = false;
    float currentTime = 0;
};
