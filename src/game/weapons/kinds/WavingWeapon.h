#pragma once
// A weapon that sways about its path in waves.

#include "game/weapons/WeaponGeneral.h"

class WavingWeapon : public WeaponGeneral {
public:
    FIELDS(WavingWeapon, WeaponGeneral, waveFrequency, waveAmplitude)
    void Shoot() override;

protected:
    void UpdateNonPhysicalWeapon(float deltaTime) override;
    void UpdatePreviousPosition() override {}  // that is the path, not the weapon

    float waveFrequency = 0;    // half waves a second
    float waveAmplitude = 0;    // units
    float startAngle = PI / 2;  // of the wave, radians: it leaves the path at once

private:
    float currentAngle = 0;
};
