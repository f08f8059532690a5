#pragma once
// Reads what servers answer. None of it can be trusted to be well formed.

#include <optional>
#include <string>
#include <string_view>

#include "engine/core/DateTime.h"

namespace Answers {
// A universal date as a JSON text: "2026-05-01T12:00:00.000Z".
std::optional<DateTime> ServerTime(std::string_view answer);
// Two letters, as they came; empty when the server doesn't know. None when it can't be read.
std::optional<std::string> CountryCode(std::string_view answer);
// The version in a store's page: [[["1.2.3"]].
std::optional<std::string> StoreVersion(std::string_view page);
}  // namespace Answers
