/*
 * Turns the text of an enumeration's declaration into a list of names and values, then uses it to
 * convert between numbers and text. The EnumNames constructor evaluates explicit values through
 * ValueReader, a small recursive-descent parser. NameOf() writes combined flags as names separated
 * by commas, and Parse() combines such a list again.
 */
#include "engine/core/Enum.h"

#include <algorithm>
#include <cctype>
#include <limits>
#include <stdexcept>

#include "engine/core/Text.h"

namespace {

// Evaluates a value as written in the declaration: numbers, earlier names, |, <<, +, -, ~ and brackets.
class ValueReader {
public:
    // `names` is a reference to the list that is still being filled, so a value can use only names
    // declared before it.
    ValueReader(std::string_view text, const std::vector<std::pair<std::string, int>>& names)
        : text(text), names(names) {}

    int Read() {
        int value = Or();
        if (!Trim(text).empty()) Fail();
        return value;
    }

private:
    [[noreturn]] void Fail() const {
        throw std::logic_error("can't read the value of an enumeration at \"" + std::string(text) + "\"");
    }
    // Leading spaces are dropped even if the sign isn't there.
    bool Take(std::string_view sign) {
        text = Trim(text);
        if (!text.starts_with(sign)) return false;
        text.remove_prefix(sign.size());
        return true;
    }
    // Or, Shift, Sum and One call each other from the loosest operator to the tightest, as in C++:
    // 1 << 2 + 1 is 8.
    int Or() {
        int value = Shift();
        while (Take("|")) value |= Shift();
        return value;
    }
    int Shift() {
        // Shifting as unsigned lets 1 << 31 reach the sign bit without signed overflow.
        int value = Sum();
        while (Take("<<")) value = int(unsigned(value) << Sum());
        return value;
    }
    int Sum() {
        int value = One();
        while (true) {
            if (Take("+"))
                value += One();
            else if (Take("-"))
                value -= One();
            else
                return value;
        }
    }
    int One() {
        if (Take("-")) return -One();
        if (Take("~")) return ~One();
        if (Take("(")) {
            int value = Or();
            if (!Take(")")) Fail();
            return value;
        }
        text = Trim(text);
        std::size_t length = 0;
        while (length < text.size() &&
               (std::isalnum(static_cast<unsigned char>(text[length])) || text[length] == '_'))
            ++length;
        std::string word(text.substr(0, length));
        if (word.empty()) Fail();
        text.remove_prefix(length);
        // Base 0 accepts 0x for hexadecimal and a leading 0 for octal. Reading a long long first
        // lets 0xFFFFFFFF through, which becomes -1 as an int.
        if (std::isdigit(static_cast<unsigned char>(word[0]))) return int(std::stoll(word, nullptr, 0));
        for (const auto& [name, value] : names)
            if (name == word) return value;
        Fail();
    }

    std::string_view text;
    const std::vector<std::pair<std::string, int>>& names;
};

}  // namespace

EnumNames::EnumNames(std::string_view declaration) {
    int next = 0;
    for (const std::string& part : Split(declaration, ',')) {
        std::string_view one = Trim(part);
        if (one.empty()) continue;  // after a trailing comma
        std::size_t equals = one.find('=');
        // Counting goes on from an explicit value: in "A = 4, B", B is 5.
        if (equals != std::string_view::npos) next = ValueReader(one.substr(equals + 1), names).Read();
        names.emplace_back(Trim(one.substr(0, equals)), next);
        ++next;
    }
}

std::string EnumNames::NameOf(int value, bool isFlags) const {
    // If several names share a value, the one declared first wins.
    for (const auto& [name, number] : names)
        if (number == value) return name;
    if (!isFlags || value == 0) return ToText(value);

    // Try the largest values first: a name for several flags is preferred to their single names.
    auto sorted = names;
    // Compared as unsigned, a flag in the sign bit counts as the largest instead of as negative.
    std::stable_sort(sorted.begin(), sorted.end(),
                     [](const auto& a, const auto& b) { return unsigned(a.second) > unsigned(b.second); });
    std::vector<std::string> parts;
    int rest = value;
    for (const auto& [name, number] : sorted) {
        // Zero would match everything. With A = 1, B = 2, AB = 3 and C = 4, the value 7 takes C,
        // then AB, and nothing is left for B or A; the result is "AB, C".
        if (number == 0 || (rest & number) != number) continue;
        parts.push_back(name);
        rest &= ~number;
    }
    // If a bit has no name, the whole value is written as a number, so no bit is lost.
    if (rest != 0) return ToText(value);
    std::reverse(parts.begin(), parts.end());
    return Join(parts, ", ");
}

bool EnumNames::Parse(std::string_view text, int& value) const {
    int all = 0;
    for (const std::string& part : Split(text, ',')) {
        std::string_view one = Trim(part);
        auto found =
            std::find_if(names.begin(), names.end(), [&](const auto& name) { return name.first == one; });
        constexpr long long NONE = std::numeric_limits<long long>::min();
        long long number = found != names.end() ? found->second : ParseInteger(one, NONE);
        // NONE doesn't fit into an int, so this one check refuses unknown words as well as numbers
        // that are too large. `value` is then left untouched.
        if (number != int(number)) return false;
        all |= int(number);
    }
    value = all;
    return true;
}
