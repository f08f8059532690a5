// Precompiled headers. Each of them costs every file a little compile time, so headers that only a few files
// use (chrono, filesystem, fstream, random, ...) are left out.
// Headers listed here needn't be included elsewhere; all others must be.
#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <coroutine>
#include <cstdint>
#include <cstring>
#include <functional>
#include <limits>
#include <map>
#include <memory>
#include <numbers>
#include <optional>
#include <set>
#include <span>
#include <stdexcept>
#include <string>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <typeindex>
#include <unordered_map>
#include <unordered_set>
#include <utility>
#include <variant>
#include <vector>

#include <glm/glm.hpp>

// The JSON library defines operators for the literals "..."_json and "..."_json_pointer. They make the
// compiler build the whole JSON parser in every file, which takes half a second each time. These two macros
// move the operators' bodies into templates that are never instantiated.
#define _json(s, n)  \
    _json(s, n);     \
    template <class> \
    nlohmann::json UnusedLiteral(s, n)
#define _json_pointer(s, n) \
    _json_pointer(s, n);    \
    template <class>        \
    nlohmann::json::json_pointer UnusedPointerLiteral(s, n)
// JSON functions aren't inlined: no code that reads or writes JSON needs to be fast.
#pragma clang attribute push(__attribute__((noinline)), apply_to = function)
#include <nlohmann/json.hpp>
#pragma clang attribute pop
#undef _json
#undef _json_pointer

// The compiler instantiates this class once, in the precompiled header, instead of in every file.
extern template class nlohmann::basic_json<nlohmann::ordered_map>;  // its functions are compiled in Json.cpp
static_assert(sizeof(nlohmann::ordered_json) > 0);
// Never called. Uses JSON in the ways that are common in the game, so that the compiler instantiates these
// templates once, in the precompiled header, instead of in every file.
inline void InstantiateJsonTemplates(nlohmann::ordered_json& json) {
    using Json = nlohmann::ordered_json;
    const Json& same = json;
    const std::string text;
    json = Json{{"a", 1},    {"b", 2.0f}, {"c", 3.0}, {"d", text},   {"e", "f"},
                {"g", true}, {"h", 1u},   {"i", 1l},  {"j", nullptr}};
    json[text] = text;
    json["k"] = "l";
    json[std::string_view("m")] = std::string_view("n");
    json["o"] = Json::array({1, 2.0f, text});
    json["p"] = Json::object();
    json["q"] = std::vector<std::string>();
    json.push_back(Json::array());
    json.push_back(1);
    json.push_back(text);
    json.emplace_back(same);
    json.update(same);
    if (same.is_object() && same.contains("r") && same.contains(text)) json.erase(text);
    for (const auto& [key, value] : same.items())
        if (key != text && value.is_string()) json = value.get<std::string>();
    for (const Json& one : same)
        json = one.get<int>() + one.get<float>() + one.get<double>() + one.get<bool>();
    json =
        same.at("s").get<std::int64_t>() + std::int64_t(same.size()) + std::int64_t(same[0].get<unsigned>());
    json = same.value("t", text).size() + same.find("u")->size();
    json = same == json || same != nullptr;
    json = same.dump();
}

// Nearly every file needs these too.
#include "engine/physics/Physics.h"
#include "engine/scene/Resources.h"
#include "engine/scene/Scene.h"
#include "engine/skeleton/Skeleton.h"
