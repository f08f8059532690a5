#include "framework/storage/PersistentStorage.h"

#include <filesystem>

#include "engine/core/Class.h"
#include "engine/host/Files.h"
#include "utils/CustomDebug.h"

static std::string FileName() {
    return Files::UserFolder() + "/persistent_storage";
}

static Json ReadAll() {
    const std::string file = FileName();
    if (!Files::Exists(file)) return Json::object();
    const std::optional<std::string> text = Files::Read(file);
    std::string error;
    Json all = text ? ParseJson(*text, &error) : Json();
    if (all.is_object()) return all;
    const std::string aside = file + ".damaged";
    Log::Error("{} is damaged and is kept as {}", file, aside);
    std::error_code ignored;
    std::filesystem::rename(file, aside, ignored);
    return Json::object();
}

static bool WriteAll(const Json& all) {
    return Files::WriteWhole(FileName(), WriteJson(all), true);
}

// The log names the keys alone: a value may tell who the player is.
bool PersistentStorage::Set(const std::string& key, const std::string& value) {
    Json all = ReadAll();
    all[key] = value;
    const bool isWritten = WriteAll(all);
    CustomDebug::LogFormat("Persistent Storage: Set with result {} for key {}", isWritten ? "True" : "False",
                           key);
    return isWritten;
}

std::string PersistentStorage::Get(const std::string& key) {
    const Json all = ReadAll();
    const auto found = all.find(key);
    return found != all.end() && found->is_string() ? found->get<std::string>() : "";
}

bool PersistentStorage::Remove(const std::string& key) {
    Json all = ReadAll();
    all.erase(key);
    const bool isWritten = WriteAll(all);
    CustomDebug::LogFormat("Persistent Storage: Remove with result {} for key {}",
                           isWritten ? "True" : "False", key);
    return isWritten;
}
