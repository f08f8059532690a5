#pragma once
// JSON that keeps the order of its members.

#include <nlohmann/json.hpp>
#include <string>
#include <string_view>

using Json = nlohmann::ordered_json;
extern template class nlohmann::basic_json<nlohmann::ordered_map>;  // compiled once, in Json.cpp

// Reads a text; what is wrong, with line and column, goes into `error` (null: into the log), and the answer
// is null then. Comments are allowed. Nesting is limited.
Json ParseJson(std::string_view text, std::string* error = nullptr);
// Compact. Floats read back exactly and keep a decimal point.
std::string WriteJson(const Json& json);
