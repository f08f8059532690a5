#pragma once
// JSON that keeps the order of its members.

#include <nlohmann/json.hpp>
#include <string>
#include <string_view>

using Json = nlohmann::ordered_json;
extern template class nlohmann::basic_json<nlohmann::ordered_map>;  // compiled once, in Json.cpp

// Parses JSON, which may contain comments. If that fails, returns null and describes the error, with line and
// column, in `error` (in the log if `error` is null). Nesting is limited.
Json ParseJson(std::string_view text, std::string* error = nullptr);
// Returns compact JSON, without spaces or line breaks. Floats read back exactly and keep a decimal point.
std::string WriteJson(const Json& json);
