#pragma once
// Letters as the device draws them: one grey picture that takes each glyph when it is first needed, in the
// size in which it is seen.

#include <vector>

#include "engine/core/Math.h"

class GlyphAtlas {
public:
    static constexpr int SIDE = 2048;

    struct Glyph {
        Vector2 corner{0}, size{0};  // its lower left corner from the pen, in pixels, y up
        Vector2 texture{0};          // its upper left corner in the atlas
    };
    // `rim`: how far it is fattened all around, in pixels.
    static const Glyph& Find(char32_t sign, int pixelSize, int rim = 0);

    // In ems.
    static float Advance(char32_t sign);
    static float Kerning(char32_t left, char32_t right);

    // --- For the device. What of the picture is new since the last call: rows from `first` up to `end`.
    static const std::vector<std::uint8_t>& Pixels();
    static bool TakeNews(int& first, int& end);
    // Before a frame: empties it when it has become full.
    static void MakeRoom();
};
