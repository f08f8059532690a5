#pragma once
// The player's stored values by key, each kind in its fixed form: booleans as 1 and 0, doubles with 17
// digits, dates as the text of their 64-bit binary form, objects as JSON. A damaged value reads as the
// default, is named in the log, and stays as it is.

#include "engine/core/Class.h"
#include "engine/core/DateTime.h"
#include "engine/core/Log.h"
#include "engine/host/Preferences.h"

namespace CustomPlayerPrefs {

void SetBool(std::string_view key, bool value, bool isSaveImmediately = false);
void SetInt(std::string_view key, int value, bool isSaveImmediately = false);
void SetFloat(std::string_view key, float value, bool isSaveImmediately = false);
void SetDouble(std::string_view key, double value, bool isSaveImmediately = false);
void SetDateTime(std::string_view key, DateTime value, bool isSaveImmediately = false);
void SetString(std::string_view key, std::string_view value, bool isSaveImmediately = false);

bool GetBool(std::string_view key, bool defaultValue = false);
int GetInt(std::string_view key, int defaultValue = 0);
float GetFloat(std::string_view key, float defaultValue = 0);
double GetDouble(std::string_view key, double defaultValue = 0);
DateTime GetDateTime(std::string_view key, DateTime defaultValue = {});
std::string GetString(std::string_view key, std::string_view defaultValue = "");

bool HasKey(std::string_view key);
void DeleteKey(std::string_view key);  // on the disk at once
void DeleteAll();                      // likewise
void Save();

template <class T>
void SetObjectValue(std::string_view key, const T& value, bool saveImmediately = false) {
    SetString(key, WriteJson(Value<T>::Write(value)), saveImmediately);
}
template <class T>
T GetObjectValue(std::string_view key, T defaultValue = {}) {
    std::string text = GetString(key);
    if (text.empty()) return defaultValue;
    std::string error;
    Json json = ParseJson(text, &error);
    if (!error.empty()) {
        Log::Error("the stored value \"{}\" is damaged and was left aside: {}", key, error);
        return defaultValue;
    }
    T value{};
    Reader reader("stored value " + std::string(key));
    Value<T>::Read(value, json, reader);
    return reader.Complaints() ? defaultValue : value;
}

}  // namespace CustomPlayerPrefs
