#pragma once
// Short haptic effects when the player touches buttons and when strips come to rest.

#include "utils/SingletonSceneBehaviour.h"

ENUM(HapticKind, Selection = 0, Success = 1, Warning = 2, Failure = 3, LightImpact = 4, MediumImpact = 5,
     HeavyImpact = 6, None = 7)

class VibrationManager : public SingletonSceneBehaviour<VibrationManager> {
public:
    FIELDS(VibrationManager, SingletonSceneBehaviour<VibrationManager>)

    // The player's switch; it starts on.
    bool IsVibrationEnabled();
    void SetIsVibrationEnabled(bool enabled);
    void SetVibrationsOn() { SetIsVibrationEnabled(true); }
    void SetVibrationsOff() { SetIsVibrationEnabled(false); }
    void Vibrate(HapticKind kind);

private:
    std::optional<bool> isVibrationEnabled;
};
