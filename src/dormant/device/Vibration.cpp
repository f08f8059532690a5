/*
 * Plays a preset only if the shared settings, the player's stored choice and the preset itself all
 * allow it.
 */
#include "dormant/device/Vibration.h"

#include "engine/host/Host.h"
#include "framework/storage/CustomPlayerPrefs.h"

static constexpr const char* VIBRATION_KEY = "Vibration";

REGISTER(ZQVibrationSettings)

bool ZQVibrationManager::IsVibrationEnabled() {
    // Vibration counts as on until the player has chosen.
    return CustomPlayerPrefs::GetBool(VIBRATION_KEY, true);
}

void ZQVibrationManager::SetIsVibrationEnabled(bool enabled) {
    CustomPlayerPrefs::SetBool(VIBRATION_KEY, enabled);
}

const AndroidVibrationPreset* ZQVibrationManager::PresetFor(VibrationType type) {
    const Ref<ZQVibrationSettings> settings = ZQVibrationSettings::Instance();
    if (type == VibrationType::None || !settings->isVibrationOn || !IsVibrationEnabled()) return nullptr;
    const auto& presets = settings->vibrationSettingsList;
    const auto preset = std::ranges::find(presets, type, &AndroidVibrationPreset::type);
    // The pointer leads into the settings' own list, so don't keep it while that list may change.
    return preset == presets.end() || preset->disabled ? nullptr : &*preset;
}

void ZQVibrationManager::PlayVibration(VibrationType type) {
    constexpr float FULL_AMPLITUDE = 255;
    // ImpactHeavy, with amplitude 200 and 35 ms, gives a strength of about 0.78 for 0.035 seconds.
    if (const AndroidVibrationPreset* preset = PresetFor(type))
        Host::Rumble(float(preset->amplitude) / FULL_AMPLITUDE, float(preset->milliseconds) / 1000);
}
