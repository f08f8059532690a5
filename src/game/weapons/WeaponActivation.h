#pragma once
// What triggers the second stage of a weapon: a tap, a hit or a timer. For the computer player, the
// AutoActivation classes decide when to tap.

#include "game/HitRecords.h"

class WeaponGeneral;

class WeaponActivation : public Component {
public:
    FIELDS(WeaponActivation, Component, type, collideType, targetScript, activateMethod)
    static void DescribeMore(auto& c) {
        c.Field("isAutoRemoved", &WeaponActivation::IsAutoRemoved);
        c.Field("activationTime", &WeaponActivation::ActivationTime);
    }
    void Init(WeaponActivationType newType, CollideObjectType newCollideType, const Ref<Component>& target,
              std::string method);

    virtual bool IsActivationEnabled(WeaponActivationType activationType, const Ref<ICollidable>& hit);
    virtual void UpdateActivation(float deltaTime, WeaponGeneral& weapon);
    // Schedules the call of activateMethod; never calls it directly.
    void Activate(WeaponGeneral& weapon);

    WeaponActivationType Type() const { return type; }
    bool IsAutoRemoved = false;  // after it has fired
    float ActivationTime = -1;   // for timers: seconds from being enabled until it fires

    void OnEnable() override { time = 0; }

private:
    WeaponActivationType type = WeaponActivationType::None;
    CollideObjectType collideType = CollideObjectType::None;  // for hits: what has to be hit
    Ref<Component> targetScript;                              // if null, the weapon itself
    std::string activateMethod;
    float time = 0;
};

// Decides when the computer player taps a weapon in flight. Each subclass chooses a different moment.
class AutoActivation : public Component {
public:
    FIELDS(AutoActivation, Component, activatePossibility, activateShootType)
    // Called once per shot: decides at random whether the computer player will tap at all.
    bool AutoActivationEnabled(ShootType shootType);
    virtual void CalculateActivationTime(WeaponGeneral&, Vector3 /*enemyPosition*/) {}
    virtual bool IsNeedActivate(Vector3 position, const std::vector<Vector3>& enemyPositions,
                                float deltaTime);

protected:
    float activatePossibility = 0.5f;
    ShootType activateShootType = ShootType::None;  // None: any type
    bool isActivationEnabled = false;
};

// Taps when the weapon passes a random x near the opponent.
class HorizontalAutoActivation : public AutoActivation {
public:
    FIELDS(HorizontalAutoActivation, AutoActivation, activationWidth)
    void CalculateActivationTime(WeaponGeneral& weapon, Vector3 enemyPosition) override;
    bool IsNeedActivate(Vector3 position, const std::vector<Vector3>& enemyPositions,
                        float deltaTime) override;

private:
    float activationWidth = 400;
    float startX = 0, activationPositionX = 0;
};

// Taps shortly after the highest point of the flight.
class PeakAutoActivation : public AutoActivation {
public:
    FIELDS(PeakAutoActivation, AutoActivation, minTimeAfterPeak, maxTimeAfterPeak)
    void CalculateActivationTime(WeaponGeneral& weapon, Vector3 enemyPosition) override;
    bool IsNeedActivate(Vector3 position, const std::vector<Vector3>& enemyPositions,
                        float deltaTime) override;

private:
    float minTimeAfterPeak = 0.3f, maxTimeAfterPeak = 0.5f;
    float activationTime = 0;
};

// Taps when the weapon comes close to an opponent.
class RadialAutoActivation : public AutoActivation {
public:
    FIELDS(RadialAutoActivation, AutoActivation, minRadius, maxRadius)
    void CalculateActivationTime(WeaponGeneral& weapon, Vector3 enemyPosition) override;
    bool IsNeedActivate(Vector3 position, const std::vector<Vector3>& enemyPositions,
                        float deltaTime) override;

private:
    float minRadius = 300, maxRadius = 500;
    float activationRadius = 0;
};

// Taps when the weapon is above an opponent and below a random height.
class VerticalAutoActivation : public AutoActivation {
public:
    FIELDS(VerticalAutoActivation, AutoActivation, activationDistance, activationHeight,
           activationHeightOffset)
    void CalculateActivationTime(WeaponGeneral& weapon, Vector3 enemyPosition) override;
    bool IsNeedActivate(Vector3 position, const std::vector<Vector3>& enemyPositions,
                        float deltaTime) override;

private:
    float activationDistance = 400, activationHeight = 300, activationHeightOffset = 0;
    float activationPositionY = 0;
};
