#pragma once
// A weapon that flies in waves around its trajectory.

#include "game/weapons/WeaponGeneral.h"

class WavingWeapon : public WeaponGeneral {
public:
    FIELDS(WavingWeapon, WeaponGeneral, waveFrequency, waveAmplitude)
    void Shoot() override;

protected:
    void UpdateNonPhysicalWeapon(float deltaTime) override;
    void UpdatePreviousPosition() override {}  // previousPosition is the trajectory without the waves

    float waveFrequency = 0;    // half waves per second
    float waveAmplitude = 0;    // units
    float startAngle = PI / 2;  // phase in radians; PI / 2: it starts at full amplitude

private:
    float currentAngle = 0;
};
