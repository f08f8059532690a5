/*
 * Converts typed values to the ints, floats and texts that Preferences holds, and back. Booleans
 * go through the int functions; doubles, dates and JSON go through the text ones. An empty text
 * counts as missing, so the getters for doubles and dates then return the default without logging.
 * Setters ask for a save only on request, whereas both deletions ask for one themselves.
 */
#include "framework/storage/CustomPlayerPrefs.h"

#include <charconv>
#include <cmath>
#include <cstdio>

#include "engine/host/Preferences.h"
#include "utils/JsonConvert.h"

namespace CustomPlayerPrefs {

void Save() {
    Preferences::SaveAfterFrame();
}

static void SaveIf(bool isSaveImmediately) {
    if (isSaveImmediately) Save();
}

// Logs it only once, as some values are read every frame.
static void LogDamaged(std::string_view key, std::string_view why) {
    Log::WriteOnce(Log::Level::Error,
                   Format("the stored value \"{}\" is damaged, so its default is used: {}", key, why));
}

void SetBool(std::string_view key, bool value, bool isSaveImmediately) {
    SetInt(key, value, isSaveImmediately);
}

void SetInt(std::string_view key, int value, bool isSaveImmediately) {
    Preferences::SetInt(key, value);
    SaveIf(isSaveImmediately);
}

void SetFloat(std::string_view key, float value, bool isSaveImmediately) {
    Preferences::SetFloat(key, value);
    SaveIf(isSaveImmediately);
}

void SetDouble(std::string_view key, double value, bool isSaveImmediately) {
    char text[40];
    if (std::isinf(value))
        std::snprintf(text, sizeof(text), value < 0 ? "-Infinity" : "Infinity");
    else
        std::snprintf(text, sizeof(text), "%.17G", value);
    SetString(key, text, isSaveImmediately);
}

void SetDateTime(std::string_view key, DateTime value, bool isSaveImmediately) {
    SetString(key, ToText(value.ToBinary()), isSaveImmediately);
}

void SetString(std::string_view key, std::string_view value, bool isSaveImmediately) {
    Preferences::SetText(key, value);
    SaveIf(isSaveImmediately);
}

// Only 1 counts as true, so a stored 2 gives false even if the default is true.
bool GetBool(std::string_view key, bool defaultValue) {
    return GetInt(key, defaultValue) == 1;
}
int GetInt(std::string_view key, int defaultValue) {
    return Preferences::GetInt(key, defaultValue);
}
// The default is clamped too. A stored -3 gives 0, and 2147483647 gives 2147483646.
int GetCount(std::string_view key, int defaultValue) {
    return std::clamp(GetInt(key, defaultValue), 0, std::numeric_limits<int>::max() - 1);
}
float GetFloat(std::string_view key, float defaultValue) {
    return Preferences::GetFloat(key, defaultValue);
}
double GetDouble(std::string_view key, double defaultValue) {
    const std::string text = GetString(key);
    if (text.empty()) return defaultValue;
    const double number = ParseNumber(text, std::numeric_limits<double>::quiet_NaN());
    if (!std::isnan(number)) return number;
    LogDamaged(key, "not a number");
    return defaultValue;
}

DateTime GetDateTime(std::string_view key, DateTime defaultValue) {
    std::string text = GetString(key);
    if (text.empty()) return defaultValue;
    std::int64_t binary = 0;
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), binary);
    // The number must fill the whole text: for "12x", from_chars stops at the x without an error,
    // and only the end pointer shows it. FromBinary can still refuse a number that was parsed.
    if (error == std::errc() && end == text.data() + text.size())
        if (auto date = DateTime::FromBinary(binary)) return *date;
    LogDamaged(key, "not a date");
    return defaultValue;
}

std::string GetString(std::string_view key, std::string_view defaultValue) {
    return Preferences::GetText(key, defaultValue);
}

// GetObjectValue handles an empty text and "null" before it calls this, so a null result means
// that both parsers failed. The reason logged is the one from the strict parser.
Json ReadStored(std::string_view key, const std::string& text) {
    std::string error;
    Json json = ParseJson(text, &error);
    if (!error.empty()) json = JsonConvert::ReadTree(text);  // older builds wrote less strict JSON
    if (json.is_null()) LogDamaged(key, error);
    return json;
}

bool HasKey(std::string_view key) {
    return Preferences::Has(key);
}

void DeleteKey(std::string_view key) {
    Preferences::Delete(key);
    Save();
}

void DeleteAll() {
    Preferences::DeleteAll();
    Save();
}

}  // namespace CustomPlayerPrefs
