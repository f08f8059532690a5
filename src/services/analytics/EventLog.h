#pragma once
// Where the game's events go on this device: a local log, one JSON object a line, and whoever observes the
// run. Nothing leaves the machine.

#include <string>

#include "engine/core/Dictionary.h"

// Names with their values as texts, in the order in which they were given.
using AnalyticsParameters = Dictionary<std::string, std::string>;

namespace EventLog {
inline constexpr const char* ANALYTICS = "analytics";
inline constexpr const char* ATTRIBUTION = "attribution";

void Send(const std::string& to, const std::string& event, const AnalyticsParameters& parameters = {});
// These are written when they change.
void SetUserProperty(const std::string& to, const std::string& name, const std::string& value);
void SetScreenName(const std::string& to, const std::string& screenName, const std::string& screenClass);
}  // namespace EventLog
