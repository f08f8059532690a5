/*
 * Turns a kind of haptic event into a short rumble of fixed strength and length, if the player's
 * setting allows it. The setting is read from the preferences at its first use and then kept in
 * memory; a change goes to both places.
 */
#include "services/device/VibrationManager.h"

#include "engine/host/Host.h"
#include "framework/storage/CustomPlayerPrefs.h"

constexpr const char* VIBRATION_KEY = "vibration";

REGISTER(VibrationManager)

bool VibrationManager::IsVibrationEnabled() {
    // Empty means "not read yet", which differs from a stored false.
    if (!isVibrationEnabled) isVibrationEnabled = CustomPlayerPrefs::GetBool(VIBRATION_KEY, true);
    return *isVibrationEnabled;
}

void VibrationManager::SetIsVibrationEnabled(bool enabled) {
    isVibrationEnabled = enabled;
    CustomPlayerPrefs::SetBool(VIBRATION_KEY, enabled);
}

void VibrationManager::Vibrate(HapticKind kind) {
    struct Rumble {
        float strength, seconds;
    };
    static const Dictionary<HapticKind, Rumble> rumbles{
        {HapticKind::Selection, {0.15f, 0.015f}},  {HapticKind::Success, {0.3f, 0.05f}},
        {HapticKind::Warning, {0.4f, 0.08f}},      {HapticKind::Failure, {0.6f, 0.15f}},
        {HapticKind::LightImpact, {0.2f, 0.01f}},  {HapticKind::MediumImpact, {0.5f, 0.015f}},
        {HapticKind::HeavyImpact, {0.9f, 0.035f}},
    };
    // None has no row in the table, so it does nothing.
    const Rumble* rumble = rumbles.Find(kind);
    if (rumble && IsVibrationEnabled()) Host::Rumble(rumble->strength, rumble->seconds);
}
