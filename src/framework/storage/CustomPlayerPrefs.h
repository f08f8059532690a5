#pragma once
// The player's data by key. Each type has a fixed format: booleans are 1 and 0, doubles have 17 digits, dates
// are the text of their 64-bit binary form, objects are JSON. If a value is damaged, its getter logs this and
// returns the default; the stored value stays as it is.

#include "engine/core/Class.h"
#include "engine/core/DateTime.h"
#include "engine/core/Log.h"

namespace CustomPlayerPrefs {

void SetBool(std::string_view key, bool value, bool isSaveImmediately = false);
void SetInt(std::string_view key, int value, bool isSaveImmediately = false);
inline void SetCount(std::string_view key, int value, bool isSaveImmediately = false) {
    SetInt(key, value, isSaveImmediately);
}
void SetFloat(std::string_view key, float value, bool isSaveImmediately = false);
void SetDouble(std::string_view key, double value, bool isSaveImmediately = false);
void SetDateTime(std::string_view key, DateTime value, bool isSaveImmediately = false);
void SetString(std::string_view key, std::string_view value, bool isSaveImmediately = false);

bool GetBool(std::string_view key, bool defaultValue = false);
int GetInt(std::string_view key, int defaultValue = 0);
int GetCount(std::string_view key, int defaultValue = 0);  // 0 or more; 1 can be added without overflow
float GetFloat(std::string_view key, float defaultValue = 0);
double GetDouble(std::string_view key, double defaultValue = 0);
DateTime GetDateTime(std::string_view key, DateTime defaultValue = {});
std::string GetString(std::string_view key, std::string_view defaultValue = "");

bool HasKey(std::string_view key);
void DeleteKey(std::string_view key);  // also calls Save
void DeleteAll();                      // also calls Save
// Saves all values at the end of the frame, including those set after this call. So if the game is killed
// during a purchase, either the whole purchase is stored or nothing. The parameter isSaveImmediately has the
// same effect.
void Save();

// Parses a stored JSON text. If it can't be read at all, logs an error and returns null.
Json ReadStored(std::string_view key, const std::string& text);

// An empty std::optional is stored as "".
template <class T>
void SetObjectValue(std::string_view key, const T& value, bool saveImmediately = false) {
    Json json = Value<T>::Write(value);
    SetString(key, json.is_null() ? "" : WriteJson(json), saveImmediately);
}
template <class T>
T GetObjectValue(std::string_view key, T defaultValue = {}) {
    const std::string text = GetString(key);
    if (text.empty()) return defaultValue;
    if (text == "null") return {};
    const Json json = ReadStored(key, text);
    if (json.is_null()) return defaultValue;
    Reader reader("stored value " + std::string(key));
    reader.IgnoreUnknownMembers();
    T value{};
    Value<T>::Read(value, json, reader);
    // Lists and records keep all that could be read.
    return reader.Complaints() && !json.is_structured() ? defaultValue : value;
}

}  // namespace CustomPlayerPrefs
