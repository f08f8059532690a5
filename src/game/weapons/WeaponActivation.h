#pragma once
// What triggers the second stage of a weapon: a tap, a hit or a time; and for the computer, who can't tap,
// the moment at which a player would.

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
    // Calls the method soon, never inside this call.
    void Activate(WeaponGeneral& weapon);

    WeaponActivationType Type() const { return type; }
    bool IsAutoRemoved = false;  // after it has fired
    float ActivationTime = -1;   // for timers: seconds since it was enabled

    void OnEnable() override { time = 0; }

private:
    WeaponActivationType type = WeaponActivationType::None;
    CollideObjectType collideType = CollideObjectType::None;  // for hits
    Ref<Component> targetScript;                              // none: the weapon
    std::string activateMethod;
    float time = 0;
};

// Decides while the weapon flies when the computer would tap.
class AutoActivation : public Component {
public:
    FIELDS(AutoActivation, Component, activatePossibility, activateShootType)
    // Draws once for each shot.
    bool AutoActivationEnabled(ShootType shootType);
    virtual void CalculateActivationTime(WeaponGeneral&, Vector3 /*enemyPosition*/) {}
    virtual bool IsNeedActivate(Vector3 position, const std::vector<Vector3>& enemyPositions,
                                float deltaTime);

protected:
    float activatePossibility = 0.5f;
    ShootType activateShootType = ShootType::None;  // none: any
    bool isActivationEnabled = false;
};

// At a line near the target.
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

// Soon after the highest point.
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

// Near an enemy.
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

// Above an enemy.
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
