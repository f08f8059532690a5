#pragma once
// Makes the controller rumble briefly when a button is pressed or a scroll strip stops.

#include "utils/SingletonSceneBehaviour.h"

ENUM(HapticKind, Selection = 0, Success = 1, Warning = 2, Failure = 3, LightImpact = 4, MediumImpact = 5,
     HeavyImpact = 6, None = 7)

class VibrationManager : public SingletonSceneBehaviour<VibrationManager> {
public:
    FIELDS(VibrationManager, SingletonSceneBehaviour<VibrationManager>)

    // The player's setting; on by default.
    bool IsVibrationEnabled();
    void SetIsVibrationEnabled(bool enabled);
    void SetVibrationsOn() { SetIsVibrationEnabled(true); }
    void SetVibrationsOff() { SetIsVibrationEnabled(false); }
    void Vibrate(HapticKind kind);

private:
    std::optional<bool> isVibrationEnabled;
};
