/*
 * Implements the string helpers, which take views and return new strings, so the caller's text
 * stays as it is. GetShortNumberForm splits a text into runs of digits and of other characters,
 * and has ShortNumber shorten the digits.
 */
#include "utils/StringExtension.h"

#include <algorithm>

static bool IsDigit(char letter) {
    return letter >= '0' && letter <= '9';
}

// Names are plain ASCII.
std::string StringExtension::PascalToSnakeCase(std::string_view text) {
    std::string snake;
    for (char letter : text) {
        const bool isUpper = letter >= 'A' && letter <= 'Z';
        // The check for an empty result keeps a capital at the start from getting an underscore.
        if (isUpper && !snake.empty()) snake += UNDERSCORE_SYMBOL;
        snake += isUpper ? char(letter - 'A' + 'a') : letter;
    }
    return snake;
}

// Digits are cut off, not rounded: 1999 becomes "1.9k".
static std::string ShortNumber(std::string_view digits) {
    if (digits.size() <= 3) return std::string(digits);
    // Numbers of more than six digits all count in millions, however long: 12345678901 becomes
    // "12345M".
    const std::size_t dropped = digits.size() <= 6 ? 3 : 6, kept = digits.size() - dropped;
    std::string text(digits.substr(0, kept));
    // A decimal appears only after one or two digits, and only if it isn't 0: 12500 gives "12.5k",
    // but 12050 gives "12k" and 125900 gives "125k".
    if (kept <= 2 && digits[kept] != '0') text += {'.', digits[kept]};
    return text + (dropped == 3 ? 'k' : 'M');
}

std::string StringExtension::GroupDigits(int number) {
    std::string text = ToText(number);
    // Works from the right, so that an insertion doesn't move the places still to come: 1234567
    // gets a space at 4, then at 1.
    for (int place = int(text.size()) - 3; place > 0; place -= 3) text.insert(std::size_t(place), " ");
    return text;
}

std::string StringExtension::GetShortNumberForm(std::string_view text) {
    std::string shortened;
    // Either run may be empty, but not both while text is left, so each pass removes something and
    // the loop ends.
    while (!text.empty()) {
        const std::size_t digits =
            std::size_t(std::find_if_not(text.begin(), text.end(), IsDigit) - text.begin());
        shortened += ShortNumber(text.substr(0, digits));
        text.remove_prefix(digits);
        const std::size_t others =
            std::size_t(std::find_if(text.begin(), text.end(), IsDigit) - text.begin());
        shortened += text.substr(0, others);
        text.remove_prefix(others);
    }
    return shortened;
}

std::string StringExtension::RemoveChars(std::string_view text, char letter) {
    std::string rest(text);
    std::erase(rest, letter);
    return rest;
}
std::string StringExtension::RemoveCharsNewline(std::string_view text) {
    return RemoveChars(text, ASCII_NL);
}
std::string StringExtension::RemoveCharsWhiteSpace(std::string_view text) {
    return RemoveChars(text, ASCII_WS);
}
std::string StringExtension::RemoveCharsControl(std::string_view text) {
    std::string rest(text);
    std::erase_if(rest, [](char letter) {
        // Without the cast, bytes from 128 on, as in UTF-8 letters, would be negative where char
        // is signed, and would be removed too.
        return static_cast<unsigned char>(letter) < ASCII_WS && letter != ASCII_NL;
    });
    return rest;
}

std::string StringExtension::ReplaceLastOccurrence(std::string_view source, std::string_view find,
                                                   std::string_view replace) {
    std::string text(source);
    const std::size_t at = text.rfind(find);
    // An empty `find` matches at the end, so `replace` is then appended.
    if (at != text.npos) text.replace(at, find.size(), replace);
    return text;
}
