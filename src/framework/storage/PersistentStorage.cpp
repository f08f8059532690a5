/*
 * Keeps all texts in one JSON object in a single file of the user folder. Set and Remove read the
 * whole file, change the object in memory and replace the file. Get reads the file anew each time,
 * so nothing is cached between calls.
 */
#include "framework/storage/PersistentStorage.h"

#include <functional>
#include <optional>

#include "engine/core/Class.h"
#include "engine/host/Files.h"
#include "utils/CustomDebug.h"

static std::string FileName() {
    return Files::UserFolder() + "/persistent_storage";
}

// Returns nullopt if the file exists but can't be read now. Don't overwrite it then, or its texts are lost.
static std::optional<Json> ReadAll() {
    const std::string file = FileName();
    if (Files::IsMissing(file)) return Json::object();
    const std::optional<std::string> text = Files::Read(file);
    if (!text) return {};
    std::string error;
    Json all = ParseJson(*text, &error);
    if (all.is_object()) return all;
    Log::Error("{} is damaged ({}) and was renamed to {}", file, error, Files::RenameDamaged(file));
    return Json::object();
}

// Gives up without writing when the file can't be read now. A missing or damaged file yields an
// empty object, so `change` gets an object in every case.
static bool Change(const std::function<void(Json&)>& change) {
    std::optional<Json> all = ReadAll();
    if (!all) return false;
    change(*all);
    return Files::WriteAtomically(FileName(), WriteJson(*all), true);
}

// Logs only the key, as the value may reveal who the player is.
bool PersistentStorage::Set(const std::string& key, const std::string& value) {
    const bool isWritten = Change([&](Json& all) { all[key] = value; });
    CustomDebug::LogFormat("Persistent Storage: Set with result {} for key {}", isWritten ? "True" : "False",
                           key);
    return isWritten;
}

std::string PersistentStorage::Get(const std::string& key) {
    // Unlike Change, this may treat an unreadable file as empty, since it writes nothing back.
    const Json all = ReadAll().value_or(Json::object());
    const auto found = all.find(key);
    return found != all.end() && found->is_string() ? found->get<std::string>() : "";
}

// Removing a missing key still rewrites the file, and returns true if that succeeds.
bool PersistentStorage::Remove(const std::string& key) {
    const bool isWritten = Change([&](Json& all) { all.erase(key); });
    CustomDebug::LogFormat("Persistent Storage: Remove with result {} for key {}",
                           isWritten ? "True" : "False", key);
    return isWritten;
}
