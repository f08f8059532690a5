#pragma once
// The texture atlas for text: a greyscale image to which each glyph is added when it is first needed, in the
// size in which it is shown.

#include <vector>

#include "engine/core/Math.h"

class GlyphAtlas {
public:
    static constexpr int SIDE = 2048;

    struct Glyph {
        Vector2 corner{0}, size{0};  // its lower left corner, relative to the pen; in pixels, y up
        Vector2 texture{0};          // its upper left corner in the atlas
    };
    // `rim`: by how many pixels the glyph is thickened on all sides, for outlines.
    static const Glyph& Find(char32_t codePoint, int pixelSize, int rim = 0);

    // In ems.
    static float Advance(char32_t codePoint);
    static float Kerning(char32_t left, char32_t right);

    // --- For the device. TakeChangedRows returns true if the atlas has changed since the last call: in the
    // rows from `first` up to `end` (exclusive).
    static const std::vector<std::uint8_t>& Pixels();
    static bool TakeChangedRows(int& first, int& end);
    // Called before each frame. Clears the atlas if it is nearly full.
    static void MakeRoom();
};
