#pragma once
// Text layout and drawing, in Lato Black, or Noto Sans CJK SC Bold for Chinese. The glyphs come from
// GlyphAtlas.

#include <string>
#include <string_view>
#include <vector>

#include "engine/core/Enum.h"
#include "engine/core/Math.h"

class DrawList;

ENUM(TextAlign, Middle = 0, Left, Right)

struct TextStyle {
    float size = 40;
    float spacing = 0;  // added after each glyph
    int lines = 1;      // at most
    TextAlign align = TextAlign::Middle;
    Color color;
    bool hasShade = false, hasRim = false;
    // `shade`: the same text behind it, 5.5 % of the size lower. `rim`: an outline, 12 % of the size wide.
    Color shade, rim;
    bool cutOutDigits = false;  // uses the cut-out digits assets/ui/pieces/digit_…
};

// A text that is broken into lines of similar length, and scaled down if these are still too wide.
struct TextLayout {
    struct Line {
        std::string text;
        float width;
    };
    std::vector<Line> lines;
    float scale = 1;  // below 1 if it had to shrink
    Vector2 size{0};
};

namespace Typesetter {
float Width(std::string_view text, const TextStyle& style);
TextLayout Set(std::string_view text, const TextStyle& style, float width);  // width 0: unlimited
// Fractions of the font size: the distance between lines, and the distance from the middle of a line down to
// its baseline. Capitals are vertically centred.
inline constexpr float LINE_HEIGHT = 1.2f, BASELINE = 0.36f;
void Draw(DrawList& list, const TextLayout& layout, const TextStyle& style, const Matrix4& middle,
          float alpha = 1);
}  // namespace Typesetter
