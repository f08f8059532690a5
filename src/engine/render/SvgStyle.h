#pragma once
// The CSS properties of SVG elements.

#include <optional>
#include <pugixml.hpp>
#include <string_view>

#include "engine/core/Math.h"

// The values are as written in the file.
struct SvgStyle {
    // Inherited from the parent element.
    std::string_view fill = "#000", fillOpacity = "1", fillRule = "nonzero", color = "#000",
                     visibility = "visible", stroke = "none", strokeWidth = "1", strokeOpacity = "1";
    // The element's own.
    std::string_view opacity = "1", display = "inline";
    std::string_view unsupported;  // what to do about an effect that can't be drawn, such as a filter

    // Returns the style of a child element. Its style="..." goes before its other attributes.
    SvgStyle OfChild(pugi::xml_node element) const;
    bool HasStroke() const;  // false if it is invisible
};

// Takes the next number from the front of a list. Returns false if there is none. Numbers that are too large
// for a float are infinite.
bool TakeSvgNumber(std::string_view& list, float& value);
// Reads a colour such as #FF4A1C, rgb(100%, 0%, 0%) or tomato. "none" is transparent. Returns nothing if it
// isn't a colour.
std::optional<Color> ParseSvgColor(std::string_view text);
// Reads a number from 0 to 1, or a percentage.
std::optional<float> ParseSvgOpacity(std::string_view text);
