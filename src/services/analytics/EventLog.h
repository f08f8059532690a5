#pragma once
// Writes analytics events to events.log in the player's data folder, one JSON object per line, and reports
// them to observers of the run (see Host::Report). Nothing leaves the machine.

#include <string>

#include "engine/core/Dictionary.h"

// Names and values, in the order in which they were added.
using AnalyticsParameters = Dictionary<std::string, std::string>;

namespace EventLog {
inline constexpr const char* ANALYTICS = "analytics";
inline constexpr const char* ATTRIBUTION = "attribution";

void Send(const std::string& to, const std::string& event, const AnalyticsParameters& parameters = {});
// SetUserProperty and SetScreenName only write values that have changed.
void SetUserProperty(const std::string& to, const std::string& name, const std::string& value);
void SetScreenName(const std::string& to, const std::string& screenName, const std::string& screenClass);
}  // namespace EventLog
