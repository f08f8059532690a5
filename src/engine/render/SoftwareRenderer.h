#pragma once
// Draws windows in software if there is no graphics card. This is much faster than an OpenGL driver that
// emulates one: nearly all triangles have a single colour, and a tile of the image is only painted if its
// content has changed.

#include "engine/host/ThreadPool.h"
#include "engine/render/FrameList.h"

class SoftwareRenderer {
public:
    SoftwareRenderer(int width, int height);
    // Areas are in pixels from the bottom left. Paint draws only inside `picture`, and keeps what Fill has
    // drawn around it.
    void Fill(const Rect& area, Color color);
    void Paint(const FrameList& list, const Rect& picture, Color background);

    // Rows from the top, Stride() pixels apart. Each pixel has blue in its low byte, then green, red and
    // alpha.
    const std::vector<std::uint32_t>& Pixels() const { return pixels; }
    int Stride() const { return stride; }

private:
    struct Area {  // in pixels from the top left
        std::int16_t left, top, right, bottom;
        bool operator==(const Area&) const = default;
    };
    struct Slope {  // a value that changes linearly over a triangle: its colour or its texture coordinates
        Vector4 origin, x, y;
        bool operator==(const Slope&) const = default;
    };
    struct Piece {
        enum Kind : std::uint16_t { SingleColor, Shaded, Glyph, Textured, Background, FadeTarget };
        Kind kind;
        bool isInFade;
        std::uint32_t ink;    // colour; if textured, the index of the texture; for a faded layer, its alpha
        Area area;            // pixels outside it aren't painted
        Vector2 a, b, c;      // corners of a triangle, from top to bottom
        std::uint32_t slope;  // index in Tile::slopes; Textured has two: colour, then texture coordinates
        bool operator==(const Piece&) const = default;
    };
    struct Tile {
        std::vector<Piece> pieces, piecesBefore;
        std::vector<Slope> slopes, slopesBefore;
    };
    void DistributeToTiles(const FrameList& list, const Rect& picture, Color background);
    void Add(Piece piece, std::span<const Slope> slopes = {});
    void PaintTile(Tile& tile);

    const int width, height, stride, columns;
    std::vector<std::uint32_t> pixels,
        fadeTarget;  // render target for fades, transparent between them
    std::vector<Tile> tiles;
    std::vector<TextureRef> textures;  // of the last frame
    ThreadPool threadPool;
};
