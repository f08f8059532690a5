/*
 * Implements the helpers for objects, sizes, times and Roman numerals. GetTimeString formats the
 * part below one day itself and leaves the days to GetDaysString, which gets their unit through
 * localizedText.
 */
#include "utils/UtilityFunctions.h"

void UtilityFunctions::SetObjectActive(const Ref<SceneObject>& object, bool active) {
    if (object && object->IsActive() != active) object->SetActive(active);
}

Vector2 UtilityFunctions::GetRotatedRect(Vector2 size, float angle) {
    const Vector2 turn = Direction(angle);
    // Adds up what both sides cover on each axis. If `turn` is (0, 1), a size of 4 by 2 becomes 2
    // by 4.
    return {size.x * turn.x + size.y * turn.y, size.x * turn.y + size.y * turn.x};
}

std::string UtilityFunctions::GetDaysString(int totalSeconds, bool separately) {
    // The comparison adds 1 for a day that has begun: 86400 seconds give 1, 86401 give 2.
    const int days = totalSeconds / SECONDS_IN_DAY + (totalSeconds % SECONDS_IN_DAY > 0);
    return ToText(days) + (separately ? " " : "") + localizedText(DAYS_LOCALIZATION_KEY);
}

std::string UtilityFunctions::GetTimeString(int totalSeconds, bool onlyDaysIfPossible) {
    // Negative times are shown as "00:00:00".
    const int rest = std::max(totalSeconds, 0) % SECONDS_IN_DAY;
    const auto two = [](int number) { return (number < 10 ? "0" : "") + ToText(number); };
    const std::string time = two(rest / SECONDS_IN_HOUR) + ":" +
                             two(rest / SECONDS_IN_MINUTE % MINUTES_IN_HOUR) + ":" +
                             two(rest % SECONDS_IN_MINUTE);
    if (totalSeconds < SECONDS_IN_DAY) return time;
    if (onlyDaysIfPossible) return GetDaysString(totalSeconds, true);
    // Otherwise GetDaysString would round up, and 90000 seconds would show two days and 01:00:00
    // instead of one.
    const int wholeDays = totalSeconds - rest;  // the rest is shown as a time
    return GetDaysString(wholeDays, false) + " " + time;
}

std::string UtilityFunctions::ToRoman(int number) {
    static constexpr std::pair<int, const char*> SIGNS[] = {
        {1000, "M"}, {900, "CM"}, {500, "D"}, {400, "CD"}, {100, "C"}, {90, "XC"}, {50, "L"},
        {40, "XL"},  {10, "X"},   {9, "IX"},  {5, "V"},    {4, "IV"},  {1, "I"}};
    std::string roman;
    // The values fall and include pairs such as IV, so taking the largest that fits is enough: 14
    // gives X, then IV.
    for (const auto& [value, sign] : SIGNS)
        for (; number >= value; number -= value) roman += sign;
    return roman;
}
