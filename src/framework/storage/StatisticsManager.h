/*
 * Gives typed access to fixed keys of CustomPlayerPrefs. The object keeps no copy of the values:
 * each getter reads the stored one anew, so a change made elsewhere under the same key shows at
 * the next call. The setters don't ask for a save, so a caller that needs one must call
 * CustomPlayerPrefs::Save.
 */
#pragma once
// Settings and counters that the framework's own services read. The player's profile is another class of this
// name, in src/meta.

#include "engine/core/Event.h"
#include "framework/storage/CustomPlayerPrefs.h"

namespace General {

class StatisticsManager : public Referable {
public:
    static void Describe(Class<StatisticsManager>&) {}
    static constexpr const char* ChinaCountryCode = "ch";

    Event<int> OnCurrentLevelChanged;

    // Vibration, music and sound are on until a value is stored.
    bool IsVibrationEnabled() const { return CustomPlayerPrefs::GetBool("settings_vibration_state", true); }
    void SetIsVibrationEnabled(bool value) { CustomPlayerPrefs::SetBool("settings_vibration_state", value); }
    bool IsMusicEnabled() const { return CustomPlayerPrefs::GetBool("settings_music_state", true); }
    void SetIsMusicEnabled(bool value) { CustomPlayerPrefs::SetBool("settings_music_state", value); }
    bool IsSoundEnabled() const { return CustomPlayerPrefs::GetBool("settings_sound_state", true); }
    void SetIsSoundEnabled(bool value) { CustomPlayerPrefs::SetBool("settings_sound_state", value); }

    // These setters write only if the value changes.
    int CurrentLevelNumber() const { return CustomPlayerPrefs::GetInt("current_level_number", 1); }
    // The value is stored before the event is raised, so a handler that calls CurrentLevelNumber
    // gets the new level. Without a stored value the level reads as 1, so setting 1 then stores
    // nothing and raises no event.
    void SetCurrentLevelNumber(int value) {
        if (Change("current_level_number", CurrentLevelNumber(), value)) OnCurrentLevelChanged(value);
    }
    int CurrentKeysCount() const { return CustomPlayerPrefs::GetInt("current_keys_count"); }
    void SetCurrentKeysCount(int value) { Change("current_keys_count", CurrentKeysCount(), value); }
    int CurrentStarsCount() const { return CustomPlayerPrefs::GetInt("current_stars_count"); }
    void SetCurrentStarsCount(int value) { Change("current_stars_count", CurrentStarsCount(), value); }
    int SoftCurrency() const { return CustomPlayerPrefs::GetInt("soft_currency"); }
    void SetSoftCurrency(int value) { Change("soft_currency", SoftCurrency(), value); }

    std::string CountryCode() const { return CustomPlayerPrefs::GetString("country_code"); }
    void SetCountryCode(std::string_view value) { CustomPlayerPrefs::SetString("country_code", value); }
    bool IsLocatedInChina() const { return CountryCode() == ChinaCountryCode; }

private:
    // Returns whether the value has changed. `old` comes from the getter, so a missing counter
    // counts as its default: setting 0 then leaves the key absent.
    static bool Change(const char* key, int old, int value) {
        if (value != old) CustomPlayerPrefs::SetInt(key, value);
        return value != old;
    }
};

}  // namespace General

using IStatisticsManager = General::StatisticsManager;  // services get it from the container by this name
