#pragma once
// The CSS properties of SVG elements.

#include <pugixml.hpp>
#include <string_view>

// The values are as written in the file.
struct SvgStyle {
    // Inherited from the parent element.
    std::string_view fill = "#000", fillOpacity = "1", fillRule = "nonzero", color = "#000",
                     visibility = "visible", stroke = "none", strokeWidth = "1", strokeOpacity = "1";
    // The element's own.
    std::string_view opacity = "1", display = "inline";
    std::string_view unsupported;  // what to do about an effect that can't be drawn, such as a filter

    // Returns the style of a child element. Its style="..." overrides its other attributes.
    SvgStyle OfChild(pugi::xml_node element) const;
    bool HasStroke() const;  // false if it is invisible
};
