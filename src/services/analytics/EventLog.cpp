/*
 * Turns events, user properties and screen names into JSON lines and appends them to the log
 * through Write. Events are also reported to the host, and are written even if repeated.
 */
#include "services/analytics/EventLog.h"

#include <filesystem>

#include "engine/core/DateTime.h"
#include "engine/core/Json.h"
#include "engine/host/Files.h"
#include "engine/host/Host.h"

namespace {

constexpr std::uintmax_t MAX_LOG_BYTES = 1 << 20;  // a larger log is renamed to events.log.old

void Write(Json line) {
    line["date"] = DateTime::UtcNow().ToIso();
    const std::string file = Files::UserFolder() + "/events.log";
    std::error_code failed;
    const std::uintmax_t size = std::filesystem::file_size(file, failed);
    // If there is no log yet, file_size sets the error code instead of throwing, and the rename is
    // skipped. A rename replaces the previous .old file; if it fails, the line is still appended
    // to the current log.
    if (!failed && size > MAX_LOG_BYTES) std::filesystem::rename(file, file + ".old", failed);
    Files::Append(file, WriteJson(line));
}

bool StoreIfChanged(const std::string& what, const std::string& value) {
    // Kept in memory only, so the first value in each run is written even if the last run wrote
    // the same. A new entry starts as "", so an empty first value counts as unchanged.
    static Dictionary<std::string, std::string> known;
    return std::exchange(known[what], value) != value;
}

}  // namespace

void EventLog::Send(const std::string& to, const std::string& event, const AnalyticsParameters& parameters) {
    Json details = Json::object();
    for (const auto& [name, value] : parameters) details[name] = value;
    Host::Report(event, {{"to", to}, {"parameters", details}});
    Write({{"to", to}, {"event", event}, {"parameters", details}});
}

void EventLog::SetUserProperty(const std::string& to, const std::string& name, const std::string& value) {
    if (StoreIfChanged(to + " property " + name, value))
        Write({{"to", to}, {"property", name}, {"value", value}});
}

void EventLog::SetScreenName(const std::string& to, const std::string& screenName,
                             const std::string& screenClass) {
    // Name and class are compared as one text, so a change in either writes a line.
    if (StoreIfChanged(to + " screen", screenName + " on " + screenClass))
        Write({{"to", to}, {"screen", screenName}, {"screenClass", screenClass}});
}
