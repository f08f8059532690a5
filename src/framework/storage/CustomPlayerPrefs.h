#pragma once
// The player's stored values by key, each kind in its fixed form: booleans as 1 and 0, doubles with 17
// digits, dates as the text of their 64-bit binary form, objects as JSON. A damaged value reads as the
// default, is named in the log, and stays as it is.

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
int GetCount(std::string_view key, int defaultValue = 0);  // at least 0, and one more always fits
float GetFloat(std::string_view key, float defaultValue = 0);
double GetDouble(std::string_view key, double defaultValue = 0);
DateTime GetDateTime(std::string_view key, DateTime defaultValue = {});
std::string GetString(std::string_view key, std::string_view defaultValue = "");

bool HasKey(std::string_view key);
void DeleteKey(std::string_view key);  // and saves
void DeleteAll();                      // likewise
// All that is set in this frame, before and after this call, reaches the disk at its end, as a whole: a kill
// in the middle of a payment leaves all of it undone. A write that saves "immediately" asks for the same.
void Save();

// The tree of a stored JSON text; null, and a message, when it can't be read at all.
Json ReadStored(std::string_view key, const std::string& text);

// An object that is absent (an empty std::optional) is stored as the empty text.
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
    // Of lists and records what fits is kept.
    return reader.Complaints() && !json.is_structured() ? defaultValue : value;
}

}  // namespace CustomPlayerPrefs
