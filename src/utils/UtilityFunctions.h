#pragma once
// Small functions that many parts of the game use.

#include "engine/scene/Scene.h"

namespace UtilityFunctions {

inline constexpr int SECONDS_IN_DAY = 86400;
inline constexpr int SECONDS_IN_HOUR = 3600;
inline constexpr int SECONDS_IN_MINUTE = 60;
inline constexpr int MINUTES_IN_HOUR = 60;
inline constexpr int HOURS_IN_DAY = 24;
inline constexpr const char* DAYS_LOCALIZATION_KEY = "ui.popup.timer.days";

// Activates or deactivates an object. Does nothing if the object is already in that state or has been
// destroyed.
void SetObjectActive(const Ref<SceneObject>& object, bool active);
template <class T>  // SceneObject, or a component whose object is meant
void SetObjectsActive(const std::vector<Ref<T>>& objects, bool active) {
    for (const Ref<T>& one : objects)
        if constexpr (std::is_same_v<T, SceneObject>)
            SetObjectActive(one, active);
        else
            SetObjectActive(one ? &one->Object() : nullptr, active);
}
template <class T>
void SetComponentsEnabled(const std::vector<Ref<T>>& components, bool enabled) {
    for (const Ref<T>& component : components) component->SetEnabled(enabled);
}

// The size of the box around a rectangle that is rotated by 0 to 90 degrees.
Vector2 GetRotatedRect(Vector2 size, float angle);

// The number of days, rounded up, with the localised unit: "2d", or "2 d" if `separately`.
std::string GetDaysString(int totalSeconds, bool separately);
// "01:02:03". From one day on: "1d 01:02:03" or, with onlyDaysIfPossible, only the days.
std::string GetTimeString(int totalSeconds, bool onlyDaysIfPossible);
std::string ToRoman(int number);  // empty for 0 and less

// Returns the localised text for a key. Set by LocalisationManager.
inline std::string (*localizedText)(const std::string& key) = [](const std::string& key) { return key; };

}  // namespace UtilityFunctions
