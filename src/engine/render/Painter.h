#pragma once
// Paints a window with the processor alone, where no graphics card does it. Nearly all of a frame is
// triangles of one colour, which take a fraction of what a driver needs that imitates a card; and a tile of
// the picture on which the same lies as before stays as it is.

#include "engine/host/Crew.h"
#include "engine/render/FrameList.h"

class Painter {
public:
    Painter(int width, int height);
    // Areas are in pixels from the bottom left. Nothing beside `picture` is painted, so what is filled there
    // stays.
    void Fill(const Rect& area, Color color);
    void Paint(const FrameList& list, const Rect& picture, Color background);

    // Rows from the top, `Stride` apart; in each pixel blue is the low byte, then green, red and alpha.
    const std::vector<std::uint32_t>& Pixels() const { return pixels; }
    int Stride() const { return stride; }

private:
    struct Area {  // rows from the top
        std::int16_t left, top, right, bottom;
        bool operator==(const Area&) const = default;
    };
    struct Slope {  // what changes evenly over a triangle: its colour, or the place in atlas or texture
        Vector4 origin, x, y;
        bool operator==(const Slope&) const = default;
    };
    struct Piece {
        enum Kind : std::uint16_t { Even, Shaded, Letter, Textured, Ground, Sheet };
        Kind kind;
        bool isAside;
        std::uint32_t ink;    // where it is textured: which texture
        Area area;            // nothing outside it is touched
        Vector2 a, b, c;      // corners of a triangle, from above
        std::uint32_t slope;  // which of the tile's; where it is textured, the place's follows the colour's
        bool operator==(const Piece&) const = default;
    };
    struct Tile {
        std::vector<Piece> pieces, piecesBefore;
        std::vector<Slope> slopes, slopesBefore;
    };
    void ShareOut(const FrameList& list, const Rect& picture, Color background);
    void Add(Piece piece, std::span<const Slope> slopes = {});
    void PaintTile(Tile& tile);

    const int width, height, stride, columns;
    std::vector<std::uint32_t> pixels, aside;  // `aside` is transparent whenever nobody paints there
    std::vector<Tile> tiles;
    std::vector<TextureRef> textures;  // of the last frame
    Crew crew;
};
