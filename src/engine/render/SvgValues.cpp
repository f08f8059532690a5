/*
 * Reads the small languages inside SVG attributes: numbers, lengths, transforms, colours and
 * opacities. The Take functions remove what they read from the front of the caller's view, so
 * calls in a row walk through a list, and all number reading except hex digits goes through
 * TakeSvgNumber. Failure is reported in two ways: coordinates, lengths and transforms can throw a
 * ContentError, while colours and opacities return an empty optional and leave the decision to the
 * caller.
 */
#include "engine/render/SvgValues.h"

#include <charconv>

#include "engine/core/Text.h"
#include "engine/render/Art.h"

namespace {

// CSS's named colours.
constexpr std::string_view NAMED_COLORS =
    " "
    "aliceblue F0F8FF antiquewhite FAEBD7 aqua 00FFFF aquamarine 7FFFD4 azure F0FFFF beige F5F5DC "
    "bisque FFE4C4 black 000000 blanchedalmond FFEBCD blue 0000FF blueviolet 8A2BE2 brown A52A2A "
    "burlywood DEB887 cadetblue 5F9EA0 chartreuse 7FFF00 chocolate D2691E coral FF7F50 "
    "cornflowerblue 6495ED cornsilk FFF8DC crimson DC143C cyan 00FFFF darkblue 00008B darkcyan 008B8B "
    "darkgoldenrod B8860B darkgray A9A9A9 darkgreen 006400 darkgrey A9A9A9 darkkhaki BDB76B "
    "darkmagenta 8B008B darkolivegreen 556B2F darkorange FF8C00 darkorchid 9932CC darkred 8B0000 "
    "darksalmon E9967A darkseagreen 8FBC8F darkslateblue 483D8B darkslategray 2F4F4F darkslategrey 2F4F4F "
    "darkturquoise 00CED1 darkviolet 9400D3 deeppink FF1493 deepskyblue 00BFFF dimgray 696969 "
    "dimgrey 696969 dodgerblue 1E90FF firebrick B22222 floralwhite FFFAF0 forestgreen 228B22 "
    "fuchsia FF00FF gainsboro DCDCDC ghostwhite F8F8FF gold FFD700 goldenrod DAA520 gray 808080 "
    "green 008000 greenyellow ADFF2F grey 808080 honeydew F0FFF0 hotpink FF69B4 indianred CD5C5C "
    "indigo 4B0082 ivory FFFFF0 khaki F0E68C lavender E6E6FA lavenderblush FFF0F5 lawngreen 7CFC00 "
    "lemonchiffon FFFACD lightblue ADD8E6 lightcoral F08080 lightcyan E0FFFF lightgoldenrodyellow FAFAD2 "
    "lightgray D3D3D3 lightgreen 90EE90 lightgrey D3D3D3 lightpink FFB6C1 lightsalmon FFA07A "
    "lightseagreen 20B2AA lightskyblue 87CEFA lightslategray 778899 lightslategrey 778899 "
    "lightsteelblue B0C4DE lightyellow FFFFE0 lime 00FF00 limegreen 32CD32 linen FAF0E6 magenta FF00FF "
    "maroon 800000 mediumaquamarine 66CDAA mediumblue 0000CD mediumorchid BA55D3 mediumpurple 9370DB "
    "mediumseagreen 3CB371 mediumslateblue 7B68EE mediumspringgreen 00FA9A mediumturquoise 48D1CC "
    "mediumvioletred C71585 midnightblue 191970 mintcream F5FFFA mistyrose FFE4E1 moccasin FFE4B5 "
    "navajowhite FFDEAD navy 000080 oldlace FDF5E6 olive 808000 olivedrab 6B8E23 orange FFA500 "
    "orangered FF4500 orchid DA70D6 palegoldenrod EEE8AA palegreen 98FB98 paleturquoise AFEEEE "
    "palevioletred DB7093 papayawhip FFEFD5 peachpuff FFDAB9 peru CD853F pink FFC0CB plum DDA0DD "
    "powderblue B0E0E6 purple 800080 rebeccapurple 663399 red FF0000 rosybrown BC8F8F royalblue 4169E1 "
    "saddlebrown 8B4513 salmon FA8072 sandybrown F4A460 seagreen 2E8B57 seashell FFF5EE sienna A0522D "
    "silver C0C0C0 skyblue 87CEEB slateblue 6A5ACD slategray 708090 slategrey 708090 snow FFFAFA "
    "springgreen 00FF7F steelblue 4682B4 tan D2B48C teal 008080 thistle D8BFD8 tomato FF6347 "
    "turquoise 40E0D0 violet EE82EE wheat F5DEB3 white FFFFFF whitesmoke F5F5F5 yellow FFFF00 "
    "yellowgreen 9ACD32 ";

// Reads numbers or percentages, separated by blanks, commas or slashes. `whole`: what 100% means. Returns how
// many there are, or 0 if there is anything else.
std::size_t ReadNumbers(std::string_view text, std::span<float> values, float whole) {
    std::size_t count = 0;
    while (true) {
        // At the end of the text the search gives npos, which std::min turns into removing
        // everything.
        text.remove_prefix(std::min(text.find_first_not_of(" ,/\t\r\n"), text.size()));
        if (text.empty()) return count;
        // Text left over when `values` is full also gives 0, as does a unit such as "px". Values
        // read before that stay written, so go by the count.
        if (count == values.size() || !TakeSvgNumber(text, values[count])) return 0;
        if (text.starts_with("%")) {
            text.remove_prefix(1);
            // With `whole` at 255, "50%" becomes 127.5. Plain numbers aren't scaled.
            values[count] *= whole / 100;
        }
        ++count;
    }
}

std::optional<Color> FromHex(std::string_view digits) {
    // Up to four digits are one per channel, and more are two per channel. Three, four, six and
    // eight digits pass the check below; five give a width of 2 and a count of 2, which covers
    // only four of them.
    const std::size_t width = digits.size() > 4 ? 2 : 1, count = digits.size() / width;
    if (digits.size() != count * width || (count != 3 && count != 4)) return {};
    // Alpha stays 1 unless there is a fourth channel.
    float values[4] = {1, 1, 1, 1};
    for (std::size_t i = 0; i < count; ++i) {
        const char* start = digits.data() + i * width;
        unsigned value = 0;
        auto [end, error] = std::from_chars(start, start + width, value, 16);
        // from_chars stops quietly at a bad character, so "1G" is caught only by comparing the
        // end.
        if (error != std::errc() || end != start + width) return {};
        // Dividing by the largest value of the width makes F and FF both 1. The digit A gives 10 /
        // 15, about 0.67.
        values[i] = float(value) / (width == 2 ? 255 : 15);
    }
    return Color{values[0], values[1], values[2], values[3]};
}

}  // namespace

void SkipSvgSeparators(std::string_view& list) {
    const auto isSeparator = [](char c) {
        return c == ' ' || c == ',' || c == '\n' || c == '\r' || c == '\t';
    };
    while (!list.empty() && isSeparator(list[0])) list.remove_prefix(1);
}

// Stops where the number ends, so "10-5" yields 10 and then -5, and "1.5.5" yields 1.5 and then
// .5. A unit stays in `list` for the caller. On failure `value` is untouched, which callers use to
// keep a default, but separators and a plus sign are already gone.
bool TakeSvgNumber(std::string_view& list, float& value) {
    SkipSvgSeparators(list);
    // std::from_chars doesn't accept a leading plus.
    if (list.starts_with('+')) list.remove_prefix(1);
    float number = 0;
    const auto [end, error] = std::from_chars(list.data(), list.data() + list.size(), number);
    const std::string_view digits(list.data(), std::size_t(end - list.data()));
    // from_chars leaves `number` alone in this case but still moves `end` past the digits. A minus
    // after the first character can only belong to the exponent, so 1e-60 becomes 0; the search
    // starts at 1 to skip the number's own sign.
    if (error == std::errc::result_out_of_range)  // such as 1e60 or 1e-60
        number = digits.find('-', 1) == std::string_view::npos ? INFINITE : 0;
    else if (error != std::errc() || !std::isfinite(number))
        return false;
    value = number;
    list.remove_prefix(digits.size());
    return true;
}

bool TakeSvgCoordinate(std::string_view& list, float& value) {
    constexpr float LARGEST = 100'000;
    // No number gives false, so that the caller can word the error or end its list. A number that
    // is too large throws at once; exactly 100000 is still accepted.
    if (!TakeSvgNumber(list, value)) return false;
    if (std::abs(value) > LARGEST) throw ContentError(Format("has a number larger than {}", LARGEST));
    return true;
}

// Returns pixels at 96 to the inch: "12pt" is 16 and "1in" is 96. A missing or empty attribute is
// 0.
float ReadSvgLength(pugi::xml_node element, const char* attribute) {
    static constexpr std::pair<std::string_view, float> UNITS[] = {
        {"", 1}, {"px", 1}, {"in", 96}, {"cm", 96 / 2.54f}, {"mm", 96 / 25.4f}, {"pt", 4 / 3.f}, {"pc", 16}};
    const std::string_view text = element.attribute(attribute).value();
    std::string_view value = text;
    float number = 0;
    if (value.empty()) return 0;
    // Both a missing number and an unlisted unit, such as "%" or "em", fall through to the error.
    // Trim lets "5 px" pass.
    if (TakeSvgCoordinate(value, number))
        for (const auto& [unit, pixels] : UNITS)
            if (Trim(value) == unit) return number * pixels;
    throw ContentError(Format("needs a number as {}, not {}", attribute, text));
}

// Multiplies each new transform on the right, so the last one written acts on a point first:
// "translate(10) scale(2)" takes x = 1 to 2 and then to 12. An empty list returns the default
// SvgTransform.
SvgTransform ParseSvgTransform(std::string_view list) {
    SvgTransform all;
    while (true) {
        SkipSvgSeparators(list);
        if (list.empty()) return all;
        // The first bracket of each kind must enclose this transform's numbers. The text is cut
        // off behind the closing one, so the next round starts at the next name.
        std::size_t open = list.find('('), close = list.find(')');
        if (open == std::string_view::npos || close == std::string_view::npos || close < open)
            throw ContentError("lacks a bracket in its transform");
        std::string_view kind = Trim(list.substr(0, open));
        std::string_view numbers = list.substr(open + 1, close - open - 1);
        list.remove_prefix(close + 1);
        float v[6];
        int count = 0;
        while (count < 6 && TakeSvgCoordinate(numbers, v[count])) ++count;
        SkipSvgSeparators(numbers);
        // No branch accepts a count of 0, so this leads to the error at the end. "rotate(45deg)"
        // gets here with "deg" left over.
        if (!numbers.empty()) count = 0;  // too many numbers, or units
        if (kind == "translate" && count >= 1) {
            // A missing second number is 0 for a translation, but repeats the first for a scale,
            // so "scale(2)" enlarges both axes.
            all = all * SvgTransform{1, 0, 0, 1, v[0], count > 1 ? v[1] : 0};
        } else if (kind == "scale" && count >= 1) {
            all = all * SvgTransform{v[0], 0, 0, count > 1 ? v[1] : v[0], 0, 0};
        } else if (kind == "rotate" && (count == 1 || count == 3)) {
            Vector2 x = Direction(v[0]);
            SvgTransform turn{x.x, x.y, -x.y, x.x, 0, 0};
            if (count == 3)
                turn = SvgTransform{1, 0, 0, 1, v[1], v[2]} * turn * SvgTransform{1, 0, 0, 1, -v[1], -v[2]};
            all = all * turn;
        } else if (kind == "skewX" && count == 1) {
            all = all * SvgTransform{1, 0, std::tan(glm::radians(v[0])), 1, 0, 0};
        } else if (kind == "skewY" && count == 1) {
            all = all * SvgTransform{1, std::tan(glm::radians(v[0])), 0, 1, 0, 0};
        } else if (kind == "matrix" && count == 6) {
            all = all * SvgTransform{v[0], v[1], v[2], v[3], v[4], v[5]};
        } else {
            throw ContentError(Format("has an unknown transform, or one with wrong values: {}", kind));
        }
    }
}

// Expects text without blanks around it. Returns an empty optional for whatever isn't a plain
// colour, such as "url(#a)" or "currentColor", so callers can tell that from "none", which is a
// colour with zero alpha.
std::optional<Color> ParseSvgColor(std::string_view text) {
    if (text.starts_with("#")) return FromHex(text.substr(1));
    const std::string name = ToLower(text);
    if (name == "none" || name == "transparent") return Color{0, 0, 0, 0};
    if (const std::size_t open = name.find('('); open != std::string::npos) {
        if ((!name.starts_with("rgb(") && !name.starts_with("rgba(")) || !name.ends_with(")")) return {};
        // Drops the name with its bracket and the closing bracket: "rgb(255,0,0)" has 12
        // characters and the bracket at 3, which leaves the 7 of "255,0,0".
        const std::string_view inside = std::string_view(name).substr(open + 1, name.size() - open - 2);
        float values[4] = {};
        std::optional<float> opacity = 1;
        const std::size_t count = ReadNumbers(inside, values, 255);
        // Reads alpha again, because 100% means 1 here and not 255: in "rgb(255 0 0 / 50%)" it is
        // 0.5. A fourth number after a mere blank is refused: without a comma or slash npos + 1 is
        // 0, and the whole text isn't one number.
        if (count == 4) opacity = ParseSvgOpacity(inside.substr(inside.find_last_of(",/") + 1));
        if (count < 3 || !opacity) return {};
        // Clamps before dividing, so "rgb(300,-5,0)" gives 1, 0 and 0.
        for (float& value : values) value = std::clamp(value, 0.f, 255.f) / 255;
        return Color{values[0], values[1], values[2], *opacity};
    }
    // The blanks on both sides make only whole names match, so "red" isn't found inside "darkred".
    // New entries in the table need a lowercase name, one blank, six hex digits and a blank.
    const std::size_t found = name.empty() ? std::string::npos : NAMED_COLORS.find(" " + name + " ");
    if (found == std::string::npos) return {};
    // Skips the name and its two blanks: for "red" that is 5 characters, and the next six are
    // FF0000.
    return FromHex(NAMED_COLORS.substr(found + name.size() + 2, 6));
}

// "50%" gives 0.5, and "3" is clamped to 1. Empty text, several numbers or a unit give an empty
// optional.
std::optional<float> ParseSvgOpacity(std::string_view text) {
    float value = 1;
    if (ReadNumbers(text, {&value, 1}, 1) != 1) return {};
    return std::clamp(value, 0.f, 1.f);
}
