#pragma once
// Vibrations by type, with an on/off setting of their own. assets/settings/ZQVibrationSettings.json can
// change the strength and duration of each type. For buttons and scroll strips, the game uses
// VibrationManager.

#include "utils/AssetBackedSingleton.h"

ENUM(VibrationType, None = 0, Standard = 1, Alert = 2, Peek = 10, Pop = 11, Cancel = 12, TryAgain = 13,
     Failed = 14, NotificationSuccess = 100, NotificationWarning = 101, NotificationError = 102,
     ImpactLight = 103, ImpactMedium = 104, ImpactHeavy = 105, Selection = 106)

struct AndroidVibrationPreset {
    RECORD(AndroidVibrationPreset, type, milliseconds, amplitude, disabled)
    VibrationType type = VibrationType::None;
    int milliseconds = 0, amplitude = 0;  // amplitude: up to 255
    bool disabled = false;
};

class ZQVibrationSettings : public AssetBackedSingleton<ZQVibrationSettings> {
public:
    FIELDS(ZQVibrationSettings, AssetBackedSingleton<ZQVibrationSettings>, vibrationSettingsList,
           isVibrationOn)
    std::vector<AndroidVibrationPreset> vibrationSettingsList = {
        {VibrationType::Pop, 15, 10},
        {VibrationType::Peek, 15, 10},
        {VibrationType::NotificationError, 15, 20},
        {VibrationType::NotificationSuccess, 15, 20},
        {VibrationType::NotificationWarning, 15, 20},
        {VibrationType::ImpactLight, 10, 25},
        {VibrationType::ImpactMedium, 15, 100},
        {VibrationType::ImpactHeavy, 35, 200},
        {VibrationType::Selection, 15, 15},
        {VibrationType::Failed, 150, 70},
        {VibrationType::Cancel, 50, 70},
        {VibrationType::TryAgain, 150, 50},
        {VibrationType::Standard, 150, 50},
        {VibrationType::Alert, 150, 50},
    };
    bool isVibrationOn = true;
};

namespace ZQVibrationManager {
bool IsVibrationEnabled();
void SetIsVibrationEnabled(bool enabled);
// Returns what PlayVibration would play now, or null if nothing.
const AndroidVibrationPreset* PresetFor(VibrationType type);
void PlayVibration(VibrationType type);  // on a game controller, if there is one
}  // namespace ZQVibrationManager
