// The headers that most files need, compiled once. Every file pays a little for each of them, so what only
// a few files use (chrono, filesystem, fstream, random, ...) stays out.
// Files still include what they use: they must build without this one, too.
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

// The literals "..."_json make the compiler build the whole JSON parser in every file, half a second each.
// These two turn their bodies into templates that nobody uses.
#define _json(s, n)  \
    _json(s, n);     \
    template <class> \
    nlohmann::json UnusedLiteral(s, n)
#define _json_pointer(s, n) \
    _json_pointer(s, n);    \
    template <class>        \
    nlohmann::json::json_pointer UnusedPointerLiteral(s, n)
#include <nlohmann/json.hpp>
#undef _json
#undef _json_pointer

// Worked out here once, not in every file.
extern template class nlohmann::basic_json<nlohmann::ordered_map>;  // compiled in Json.cpp
static_assert(sizeof(nlohmann::ordered_json) > 0);
