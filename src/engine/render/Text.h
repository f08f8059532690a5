#pragma once
// Writing: Lato Black, and Noto Sans CJK SC Bold for Chinese; glyphs are drawn on demand into one atlas.

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Enum.h"
#include "engine/core/Math.h"

class DrawList;

ENUM(TextAlign, Middle = 0, Left, Right)

struct TextStyle {
    float size = 40;
    float spacing = 0;  // after each letter
    int lines = 1;      // at most
    TextAlign align = TextAlign::Middle;
    Color color;
    bool hasShade = false, hasRim = false;
    Color shade, rim;      // the same text behind it, 5.5 % of the size lower; an ink around it, 12 % wide
    bool figures = false;  // in the cut-out alphabet of assets/ui/pieces/figure_…
};

// A text set into lines: broken as evenly as they get, smaller as a whole when it is still too wide.
struct TextLayout {
    struct Line {
        std::string text;
        float width;
    };
    std::vector<Line> lines;
    float scale = 1;  // below 1 when it had to shrink
    Vector2 size{0};
};

namespace Writing {
float Width(std::string_view text, const TextStyle& style);
TextLayout Set(std::string_view text, const TextStyle& style, float width);  // width 0: all the room it wants
// Of the size: from line to line, and from a line's middle down to its baseline. Capitals are centred.
inline constexpr float LINE_HEIGHT = 1.2f, BASELINE = 0.36f;
void Draw(DrawList& list, const TextLayout& layout, const TextStyle& style, const Matrix4& middle,
          float alpha = 1);
}  // namespace Writing
