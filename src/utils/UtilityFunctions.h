#pragma once
// Small things that many parts of the game do.

#include "engine/scene/Scene.h"

namespace UtilityFunctions {

inline constexpr int SECONDS_IN_DAY = 86400;
inline constexpr int SECONDS_IN_HOUR = 3600;
inline constexpr int SECONDS_IN_MINUTE = 60;
inline constexpr int MINUTES_IN_HOUR = 60;
inline constexpr int HOURS_IN_DAY = 24;
inline constexpr const char* DAYS_LOCALIZATION_KEY = "ui.popup.timer.days";

// Switches an object unless it is so already or gone.
void SetObjectActive(const Ref<SceneObject>& object, bool active);
template <class T>  // objects, or components whose objects are meant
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

// The box around a rectangle that was turned by 0 to 90 degrees.
Vector2 GetRotatedRect(Vector2 size, float angle);

// "2d", or separately "2 d": parts of a day count as one, and the word is in the player's language.
std::string GetDaysString(int totalSeconds, bool separately);
// "01:02:03"; from a day on "1d 01:02:03", or the days alone.
std::string GetTimeString(int totalSeconds, bool onlyDaysIfPossible);
std::string ToRoman(int number);  // empty for 0 and less

// Where texts in the player's language come from; the localisation sets it.
inline std::string (*localizedText)(const std::string& key) = [](const std::string& key) { return key; };

}  // namespace UtilityFunctions
