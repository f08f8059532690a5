#pragma once
// The values of SVG attributes: numbers, lengths, colours, opacities and transforms. Errors are thrown as
// ContentError. Their messages continue the name of the element: "<path> has a number larger than 100000".

#include <optional>
#include <pugixml.hpp>
#include <string_view>

#include "engine/core/Math.h"

// A 2 x 3 matrix, with its values in the order of SVG's matrix(a b c d e f).
struct SvgTransform {
    float a = 1, b = 0, c = 0, d = 1, e = 0, f = 0;
    Vector2 operator*(Vector2 p) const { return {a * p.x + c * p.y + e, b * p.x + d * p.y + f}; }
    SvgTransform operator*(const SvgTransform& o) const {
        return {a * o.a + c * o.b, b * o.a + d * o.b,     a * o.c + c * o.d,
                b * o.c + d * o.d, a * o.e + c * o.f + e, b * o.e + d * o.f + f};
    }
    float Scale() const { return std::sqrt(std::abs(a * d - b * c)); }
};
SvgTransform ParseSvgTransform(std::string_view text);

// Removes blanks and commas from the front of a list.
void SkipSvgSeparators(std::string_view& list);
// Takes the next number from the front of a list. Returns false if there is none. Numbers that are too large
// for a float are infinite.
bool TakeSvgNumber(std::string_view& list, float& value);
// The same for coordinates. Throws if the number is so large that curves would get far too many points.
bool TakeSvgCoordinate(std::string_view& list, float& value);
// Returns the value of an attribute in pixels; 0 if it is missing.
float ReadSvgLength(pugi::xml_node element, const char* attribute);
// Reads a colour such as #FF4A1C, rgb(100%, 0%, 0%) or tomato. "none" is transparent. Returns nothing if it
// isn't a colour.
std::optional<Color> ParseSvgColor(std::string_view text);
// Reads a number from 0 to 1, or a percentage.
std::optional<float> ParseSvgOpacity(std::string_view text);
