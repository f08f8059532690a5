#pragma once
// String functions: parsing and shortening numbers, changing names, removing characters.

#include <charconv>
#include <optional>
#include <string>
#include <string_view>

#include "engine/core/Text.h"

namespace StringExtension {

inline constexpr char UNDERSCORE_SYMBOL = '_';
inline constexpr char ASCII_NL = '\n';
inline constexpr char ASCII_WS = ' ';

inline bool IsNullOrEmpty(std::string_view text) {
    return text.empty();
}

// Parses the whole text as a decimal number. A sign and surrounding white space are allowed. Returns nullopt
// if it isn't a number or doesn't fit into T.
template <class T>
std::optional<T> Parse(std::string_view text) {
    text = Trim(text);
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    T number{};
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size()) return {};
    return number;
}
inline float ParseFloat(std::string_view text, float fallback = 0) {
    return Parse<float>(text).value_or(fallback);
}
inline int ParseInt(std::string_view text, int fallback = 0) {
    return Parse<int>(text).value_or(fallback);
}
inline std::uint16_t ParseUShort(std::string_view text, std::uint16_t fallback = 0) {
    return Parse<std::uint16_t>(text).value_or(fallback);
}

std::string PascalToSnakeCase(std::string_view text);   // "VSComputer" becomes "v_s_computer"
std::string GroupDigits(int number);                    // "12 500"
std::string GetShortNumberForm(std::string_view text);  // "1234 of 1500000" becomes "1.2k of 1.5M"

std::string RemoveChars(std::string_view text, char letter);
std::string RemoveCharsNewline(std::string_view text);
std::string RemoveCharsWhiteSpace(std::string_view text);  // only spaces
std::string RemoveCharsControl(std::string_view text);     // removes control characters, except line feeds
std::string ReplaceLastOccurrence(std::string_view source, std::string_view find, std::string_view replace);

// These return the index of the first or last character for which the predicate is true, or -1 if there is
// none.
template <class Predicate>
int IndexOf(std::string_view text, Predicate predicate) {
    for (std::size_t i = 0; i < text.size(); ++i)
        if (predicate(text[i])) return int(i);
    return -1;
}
template <class Predicate>
int LastIndexOf(std::string_view text, Predicate predicate) {
    int i = int(text.size()) - 1;
    while (i >= 0 && !predicate(text[std::size_t(i)])) --i;
    return i;
}

}  // namespace StringExtension
