#pragma once
// Text functions. Numbers are written and read in the same way in every locale.

#include <string>
#include <string_view>
#include <type_traits>
#include <vector>

// Shortest text that reads back as the same number: 0.1, 12, 1e+20.
std::string ToText(double value);
std::string ToText(float value);
std::string ToText(long long value);
std::string ToText(unsigned long long value);
inline std::string ToText(bool value) {
    return value ? "true" : "false";
}
inline std::string ToText(std::string_view value) {
    return std::string(value);
}
inline std::string ToText(const std::string& value) {
    return value;
}
inline std::string ToText(const char* value) {
    return value ? value : "";
}
template <class T>
requires(std::is_integral_v<T> && !std::is_same_v<T, bool>)
std::string ToText(T value) {
    if constexpr (std::is_signed_v<T>)
        return ToText(static_cast<long long>(value));
    else
        return ToText(static_cast<unsigned long long>(value));
}

// Replaces {0}, {1}, ... by the values, and each {} by the next one. "{{" gives a single brace.
std::string FormatTexts(std::string_view pattern, const std::vector<std::string>& values);
template <class... Values>
std::string Format(std::string_view pattern, const Values&... values) {
    return FormatTexts(pattern, {ToText(values)...});
}

std::vector<std::string> Split(std::string_view text, char separator, bool keepEmpty = true);
std::string Join(const std::vector<std::string>& parts, std::string_view separator);
// Replaces all occurrences of `what`.
std::string Replaced(std::string_view text, std::string_view what, std::string_view by);
std::string_view Trim(std::string_view text);
std::string ToLower(std::string_view text);
bool EqualsIgnoringCase(std::string_view a, std::string_view b);

// The whole text as a number, with a decimal point in every locale; `fallback` if it isn't one.
double ParseNumber(std::string_view text, double fallback = 0);
long long ParseInteger(std::string_view text, long long fallback = 0);
