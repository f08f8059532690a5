#pragma once
// Parses the responses of servers, which may be malformed.

#include <optional>
#include <string>
#include <string_view>

#include "engine/core/DateTime.h"

namespace ServerResponses {
// A UTC time as a JSON string: "2026-05-01T12:00:00.000Z".
std::optional<DateTime> ServerTime(std::string_view answer);
// Returns the two-letter code as the server writes it, "" if the server doesn't know the country, or nullopt
// if the response can't be read.
std::optional<std::string> CountryCode(std::string_view answer);
// The version in a store's page: [[["1.2.3"]].
std::optional<std::string> StoreVersion(std::string_view page);
}  // namespace ServerResponses
