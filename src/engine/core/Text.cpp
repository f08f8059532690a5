/*
 * Converts numbers to text and back and does small string jobs, without consulting the locale or
 * keeping state between calls. Floating-point numbers are written with std::to_chars, and all
 * numbers are read with std::from_chars after trimming. FormatTexts() inserts values that are
 * already text and reads placeholder indexes with ParseInteger().
 */
#include "engine/core/Text.h"

#include <charconv>
#include <cmath>

namespace {

template <class T>
std::string NumberText(T value) {
    if (value == 0) return "0";  // no "-0"
    char text[64];
    double size = std::abs(double(value));
    // Left to choose, std::to_chars takes the shorter form and turns 100000 into 1e+05. Fixed form
    // prevents that, but is used only in this range, where the digits fit the buffer. Infinity and
    // NaN fail the test and take the other branch.
    bool isPlain = size >= 1e-5 && size < 1e15;
    auto end = isPlain ? std::to_chars(text, text + sizeof(text), value, std::chars_format::fixed).ptr
                       : std::to_chars(text, text + sizeof(text), value).ptr;
    return std::string(text, end);
}

template <class T>
bool Parse(std::string_view text, T& value) {
    text = Trim(text);
    // std::from_chars refuses a leading plus. Dropping it from "+-5" would make that read as -5,
    // so such a text keeps its plus and fails.
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), value);
    // Left-over characters make the whole text fail: "12px" is no number, nor is "1.5" when T is
    // an integer.
    return error == std::errc() && end == text.data() + text.size();
}

char Lower(char c) {
    return c >= 'A' && c <= 'Z' ? char(c + ('a' - 'A')) : c;
}

}  // namespace

std::string ToText(double value) {
    return NumberText(value);
}
std::string ToText(float value) {
    return NumberText(value);
}
std::string ToText(long long value) {
    return std::to_string(value);
}
std::string ToText(unsigned long long value) {
    return std::to_string(value);
}

std::string FormatTexts(std::string_view pattern, const std::vector<std::string>& values) {
    std::string text;
    std::size_t next = 0;
    for (std::size_t i = 0; i < pattern.size(); ++i) {
        char c = pattern[i];
        if ((c == '{' || c == '}') && i + 1 < pattern.size() && pattern[i + 1] == c) {
            text += c;
            ++i;
            continue;
        }
        // A lone closing brace, or an opening one that is never closed, is copied as it stands.
        std::size_t end = c == '{' ? pattern.find('}', i) : std::string_view::npos;
        if (end == std::string_view::npos) {
            text += c;
            continue;
        }
        std::string_view place = pattern.substr(i + 1, end - i - 1);
        // An unreadable index becomes -1, which as size_t exceeds any size, so the placeholder is
        // kept. Numbered places don't advance `next`: "{1} {} {}" with a and b gives "b a b".
        std::size_t index = place.empty() ? next++ : std::size_t(ParseInteger(place, -1));
        if (index < values.size())
            text += values[index];
        else
            text += pattern.substr(i, end - i + 1);  // no such value: keeps the placeholder
        i = end;
    }
    return text;
}

std::vector<std::string> Split(std::string_view text, char separator, bool keepEmpty) {
    std::vector<std::string> parts;
    while (true) {
        std::size_t end = text.find(separator);
        std::string_view part = text.substr(0, end);
        if (keepEmpty || !part.empty()) parts.emplace_back(part);
        // The rest after the last separator is a part too: with keepEmpty, "a," gives "a" and "",
        // and an empty text gives one empty part.
        if (end == std::string_view::npos) return parts;
        text.remove_prefix(end + 1);
    }
}

std::string Join(const std::vector<std::string>& parts, std::string_view separator) {
    std::string text;
    for (const std::string& part : parts) {
        // Compares addresses, not contents, so a later part that equals the first still gets its
        // separator.
        if (&part != &parts.front()) text += separator;
        text += part;
    }
    return text;
}

std::string Replaced(std::string_view text, std::string_view what, std::string_view by) {
    std::string replaced;
    std::size_t from = 0;
    for (std::size_t at; (at = text.find(what, from)) != text.npos; from = at + what.size())
        replaced.append(text, from, at - from).append(by);
    return replaced.append(text, from);
}

std::string_view Trim(std::string_view text) {
    constexpr std::string_view BLANKS = " \t\r\n\f\v";
    std::size_t first = text.find_first_not_of(BLANKS);
    // substr() would throw if it started at npos.
    if (first == std::string_view::npos) return {};
    return text.substr(first, text.find_last_not_of(BLANKS) - first + 1);
}

std::string ToLower(std::string_view text) {
    std::string lower(text);
    for (char& c : lower) c = Lower(c);
    return lower;
}

bool EqualsIgnoringCase(std::string_view a, std::string_view b) {
    if (a.size() != b.size()) return false;
    for (std::size_t i = 0; i < a.size(); ++i)
        if (Lower(a[i]) != Lower(b[i])) return false;
    return true;
}

double ParseNumber(std::string_view text, double fallback) {
    double value = 0;
    // "nan" parses but counts as no number, so a caller can pass NaN as the fallback to detect
    // failure.
    return Parse(text, value) && !std::isnan(value) ? value : fallback;
}

long long ParseInteger(std::string_view text, long long fallback) {
    long long value = 0;
    return Parse(text, value) ? value : fallback;
}
