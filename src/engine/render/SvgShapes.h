#pragma once
// The outlines of SVG's shapes: <path>, <circle>, <ellipse>, <rect>, <line>, <polyline> and <polygon>.

#include <pugixml.hpp>
#include <string_view>

#include "engine/render/Tessellator.h"

bool IsSvgShape(std::string_view tag);
// Returns the outlines of a shape in its own coordinates, with straight lines instead of curves. `scale`: how
// much larger the shape will be in the drawing. Throws ContentError as in SvgValues.h.
std::vector<Ring> ReadSvgShape(std::string_view tag, pugi::xml_node shape, float scale);
