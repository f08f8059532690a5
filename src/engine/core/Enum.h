#pragma once
// An enumeration and its names in one declaration:
//
//     ENUM(LaunchType, None = 0, Bow = 1, Hand = 2)
//     FLAGS(HitKind, None = 0, Explode = 1, Collision = 2, Any = 7)    // with |, & and Has()
//
// Saved games, content and analytics store the names, so don't rename them. Write each value as a number or
// with earlier names (A | B), because the declaration is also parsed at runtime.

#include <string>
#include <string_view>
#include <type_traits>
#include <utility>
#include <vector>

class EnumNames {
public:
    explicit EnumNames(std::string_view declaration);
    const std::vector<std::pair<std::string, int>>& All() const { return names; }
    // Returns the name, or for flags several names joined by ", ". A value without a name gives its number.
    std::string NameOf(int value, bool isFlags) const;
    // Reads a name, a number, or for flags several names separated by commas. False if it is none of them.
    bool Parse(std::string_view text, int& value) const;

private:
    std::vector<std::pair<std::string, int>> names;
};

#define ENUM(NAME, ...)                                 \
    enum class NAME : int { __VA_ARGS__ };              \
    constexpr std::string_view EnumDeclaration(NAME) {  \
        return #__VA_ARGS__;                            \
    }                                                   \
    [[maybe_unused]] constexpr bool EnumIsFlags(NAME) { \
        return false;                                   \
    }
#define FLAGS(NAME, ...)                                \
    enum class NAME : int { __VA_ARGS__ };              \
    constexpr std::string_view EnumDeclaration(NAME) {  \
        return #__VA_ARGS__;                            \
    }                                                   \
    [[maybe_unused]] constexpr bool EnumIsFlags(NAME) { \
        return true;                                    \
    }

template <class E>
concept NamedEnum = std::is_enum_v<E> && requires(E e) { EnumDeclaration(e); };
template <class E>
concept NamedFlags = NamedEnum<E> && EnumIsFlags(E{});

template <NamedEnum E>
const EnumNames& NamesOf() {
    static const EnumNames names(EnumDeclaration(E{}));
    return names;
}
template <NamedEnum E>
std::string ToText(E value) {
    return NamesOf<E>().NameOf(int(value), EnumIsFlags(E{}));
}
// Returns the value with this name or number, or `fallback` if there is none.
template <NamedEnum E>
E ParseEnum(std::string_view text, E fallback = E{}) {
    int value = 0;
    return NamesOf<E>().Parse(text, value) ? E(value) : fallback;
}
template <NamedEnum E>
std::vector<E> AllOf() {
    std::vector<E> values;
    for (const auto& [name, value] : NamesOf<E>().All()) values.push_back(E(value));
    return values;
}

template <NamedFlags E>
constexpr E operator|(E a, E b) {
    return E(int(a) | int(b));
}
template <NamedFlags E>
constexpr E operator&(E a, E b) {
    return E(int(a) & int(b));
}
// True if `value` contains at least one of `flags`.
template <NamedFlags E>
constexpr bool Has(E value, E flags) {
    return (int(value) & int(flags)) != 0;
}
