#include "engine/host/Preferences.h"

#include <atomic>
#include <cmath>
#include <condition_variable>
#include <filesystem>
#include <functional>
#include <map>
#include <mutex>
#include <thread>
#include <variant>

#include "engine/core/Class.h"
#include "engine/core/Log.h"
#include "engine/host/Files.h"

namespace {

using Preference = std::variant<int, float, std::string>;

using Values = std::map<std::string, Preference, std::less<>>;
Values values;
std::string file;
bool isChanged = false;  // since the values were last read, saved or given to the writer
bool isSavingDue = false, wereDamaged = false;
std::atomic<bool> canSave = true;

// A separate thread writes the file, so that no frame waits for the disk.
std::mutex lock;
std::condition_variable_any hasChanged;
std::string pendingText;  // the text to write next; a newer one replaces it
bool isWriting = false;
std::jthread writer;  // declared last, so that the thread ends before the variables above are destroyed

// The backup: the file as it was before the last save.
std::string BackupOf(const std::string& path) {
    return path + ".last";
}

template <class T>
T Get(std::string_view key, T fallback) {
    auto found = values.find(key);
    const T* value = found == values.end() ? nullptr : std::get_if<T>(&found->second);
    return value ? *value : std::move(fallback);
}

void Set(std::string_view key, Preference value) {
    auto found = values.find(key);
    if (found == values.end())
        values.emplace(key, std::move(value));
    else if (found->second == value)
        return;
    else
        found->second = std::move(value);
    isChanged = true;
}

constexpr const char* COUNT = "#";

// Returns the content of the file: JSON with one value per line. The notation keeps the type: 3 is an
// integer, 3.0 a float, "3" a text. The first line contains the number of values, as nothing else would
// reveal that lines are missing.
std::string SerializeValues() {
    std::string text = Format("{{\n\"{}\": {}", COUNT, values.size());
    for (const auto& [key, value] : values) {
        text += ",\n";
        auto quote = [&text](const std::string& plain) {
            text += Json(plain).dump(-1, ' ', false, Json::error_handler_t::replace);
        };
        quote(key);
        text += ": ";
        if (const int* integer = std::get_if<int>(&value))
            text += ToText(*integer);
        else if (const float* number = std::get_if<float>(&value))
            text += WriteJson(WriteFloat(*number));
        else
            quote(std::get<std::string>(value));
    }
    return text + "\n}\n";
}

void Take(const Json& json, Values& found) {
    for (const auto& [key, value] : json.items()) {
        if (value.is_string())
            found[key] = value.get<std::string>();
        else if (value.is_number_float() && std::isfinite(value.get<float>()))
            found[key] = value.get<float>();
        else if (value.is_number_unsigned()
                     ? std::in_range<std::int32_t>(value.get<std::uint64_t>())
                     : value.is_number_integer() && std::in_range<std::int32_t>(value.get<std::int64_t>()))
            found[key] = value.get<std::int32_t>();
        else
            Log::Warning("{}: \"{}\" has a value that can't be stored, and was left out", file, key);
    }
}

// Reads the values from the text; returns what is wrong with it, or "". Each line is parsed by itself, so
// that a damaged one loses only its own value.
std::string ReadLines(const std::string& text, Values& found) {
    std::string error = text.ends_with("\n}\n") ? "" : "its end is missing", why;
    std::size_t start = 0, number = 0;
    for (std::size_t end; (end = text.find('\n', start)) != std::string::npos; start = end + 1) {
        ++number;
        std::string_view line = std::string_view(text).substr(start, end - start);
        if (line == "{" || line == "}") continue;
        if (line.ends_with(',')) line.remove_suffix(1);
        Json json = ParseJson("{" + std::string(line) + "}", &why);
        if (json.is_object())
            Take(json, found);
        else if (error.empty())
            error = Format("line {}: {}", number, why);
    }
    if (error.empty()) return "";
    // The text may be valid JSON with other line breaks, for example after an edit by hand.
    Json json = ParseJson(text, &why);
    if (!json.is_object()) return error;
    found.clear();
    Take(json, found);
    return "";
}

std::string ReadFrom(const std::string& text, Values& found) {
    const std::string error = ReadLines(text, found);
    const auto countEntry = found.extract(COUNT);
    const int* count = countEntry ? std::get_if<int>(&countEntry.mapped()) : nullptr;
    const int missing = count ? *count - int(found.size()) : 0;
    return !error.empty() || missing <= 0 ? error : Format("{} of its values are missing", missing);
}

bool Write(const std::string& path, const std::string& text) {
    // The current file becomes the backup. That is done by a hard link, so that the file is never missing
    // under its own name.
    const std::string copy = BackupOf(path), link = copy + ".new";
    std::error_code ignored;
    std::filesystem::remove(link, ignored);
    std::filesystem::create_hard_link(path, link, ignored);
    if (ignored) std::filesystem::copy_file(path, link, ignored);
    std::filesystem::rename(link, copy, ignored);
    std::filesystem::remove(link, ignored);  // rename does nothing if both are the same file already
    return Files::WriteAtomically(path, text, true);
}

void RunWriter(const std::stop_token& end) {
    std::unique_lock guard(lock);
    while (hasChanged.wait(guard, end, [] { return !pendingText.empty(); })) {
        const std::string text = std::exchange(pendingText, "");
        isWriting = true;
        guard.unlock();
        canSave = Write(file, text);
        guard.lock();
        isWriting = false;
        hasChanged.notify_all();
    }
}

// False after a failed write, so that it is repeated even if nothing has changed since.
bool IsSaved() {
    return file.empty() || (!isChanged && canSave);
}

}  // namespace

std::string Preferences::Open(const std::string& path) {
    FinishWriting();
    values.clear();
    file = path;
    isChanged = isSavingDue = wereDamaged = false;
    canSave = true;
    if (file.empty()) return "";

    Values remains;
    std::vector<std::pair<std::string, std::string>> damaged;  // files, and what is wrong with them
    for (const std::string& candidate : {file, BackupOf(file)}) {
        if (Files::IsMissing(candidate)) continue;
        // Only regular files are read: a device such as /dev/zero has no end, and mustn't be renamed.
        std::error_code ignored;
        const bool isFile = std::filesystem::is_regular_file(candidate, ignored);
        const std::optional<std::string> text = isFile ? Files::Read(candidate) : std::nullopt;
        if (!text) {
            file.clear();  // so that nothing is ever written to it
            return candidate;
        }
        Values found;
        const std::string error = ReadFrom(*text, found);
        if (error.empty()) {
            remains = std::move(found);
            isChanged = candidate != file;
            if (isChanged) Log::Warning("the player's data were restored from {}", candidate);
            break;
        }
        damaged.emplace_back(candidate, error);
        remains.merge(found);  // if both files have a value, the newer file's counts
    }
    for (const auto& [name, error] : damaged)
        Log::Error("{} is damaged ({}). It is kept as {}", name, error, Files::RenameDamaged(name));
    values = std::move(remains);
    wereDamaged = !damaged.empty();
    if (isChanged || !wereDamaged || values.empty()) return "";
    isChanged = true;
    Log::Warning("{} of the player's values could still be read", values.size());
    return "";
}

bool Preferences::WereDamaged() {
    return wereDamaged;
}

void Preferences::FinishWriting() {
    std::unique_lock guard(lock);
    hasChanged.wait(guard, [] { return pendingText.empty() && !isWriting; });
}

void Preferences::SaveAfterFrame() {
    isSavingDue = true;
}
void Preferences::OnFrameEnd() {
    if (std::exchange(isSavingDue, false)) SaveAsync();
}

bool Preferences::Save() {
    isSavingDue = false;
    FinishWriting();
    if (IsSaved()) return true;
    isChanged = false;
    return canSave = Write(file, SerializeValues());
}

bool Preferences::CanSave() {
    return canSave;
}

void Preferences::SaveAsync() {
    if (IsSaved()) return;
    isChanged = false;
    if (!writer.joinable()) writer = std::jthread(RunWriter);
    std::lock_guard guard(lock);
    pendingText = SerializeValues();
    hasChanged.notify_all();
}

int Preferences::GetInt(std::string_view key, int fallback) {
    return Get<int>(key, fallback);
}
float Preferences::GetFloat(std::string_view key, float fallback) {
    return Get<float>(key, fallback);
}
std::string Preferences::GetText(std::string_view key, std::string_view fallback) {
    return Get<std::string>(key, std::string(fallback));
}
void Preferences::SetInt(std::string_view key, int value) {
    Set(key, value);
}
void Preferences::SetFloat(std::string_view key, float value) {
    if (std::isfinite(value))
        Set(key, value);
    else
        Log::Error("\"{}\" can't be set to a number that isn't finite", key);
}
void Preferences::SetText(std::string_view key, std::string_view value) {
    Set(key, std::string(value));
}
bool Preferences::Has(std::string_view key) {
    return values.find(key) != values.end();
}
void Preferences::Delete(std::string_view key) {
    auto found = values.find(key);
    if (found == values.end()) return;
    values.erase(found);
    isChanged = true;
}
void Preferences::DeleteAll() {
    isChanged = isChanged || !values.empty();
    values.clear();
}
std::vector<std::string> Preferences::Keys() {
    std::vector<std::string> keys;
    for (const auto& [key, value] : values) keys.push_back(key);
    return keys;
}
