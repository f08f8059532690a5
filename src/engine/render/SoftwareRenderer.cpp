/*
 * Paints a frame on the processor. Paint sets the tiles' lists of the last frame aside,
 * DistributeToTiles turns the batches into pieces in pixel coordinates, and Add copies each piece,
 * with its slopes, into the tiles that its bounds touch. Then several threads run PaintTile, which
 * blends a tile's pieces in list order, but only if its lists differ from the old ones. So a
 * change to the image must show in a piece or a slope, or Paint must empty the old list.
 */
#include "engine/render/SoftwareRenderer.h"

#include <cstring>

#include "engine/render/GlyphAtlas.h"

namespace {

constexpr int TILE_WIDTH = 256, TILE_HEIGHT = 64;  // pixels; a tile fits into the processor's cache

// SIMD vectors: four pixels, or eight colour channels with 16 bits each, which leaves room for a product.
using Floats = float __attribute__((vector_size(16)));
using Ints = std::int32_t __attribute__((vector_size(16)));
using Pixels = std::uint32_t __attribute__((vector_size(16)));
using Halves = std::uint16_t __attribute__((vector_size(16)));

// Converts a colour to the format of the pixels: premultiplied alpha, blue in the low byte.
std::uint32_t Premultiplied(std::uint32_t color) {
    // The 127 rounds to the nearest value. 0x800000FF has alpha 128 and 255 in its low byte: (255
    // * 128 + 127) / 255 = 128, so the result is 0x80800000.
    const std::uint32_t alpha = color >> 24;
    auto part = [&](int shift) { return ((color >> shift & 255) * alpha + 127) / 255; };
    return alpha << 24 | part(0) << 16 | part(8) << 8 | part(16);
}

// Multiplies a colour by `share` / 256.
std::uint32_t Scaled(std::uint32_t ink, std::uint32_t share) {
    // Multiplies two channels at once, with 16 bits for each. `share` must not exceed 256: as 255
    // * 256 + 128 is below 65536, nothing carries into the next channel. A share of 256 returns
    // the ink unchanged.
    return (((ink & 0xFF00FF) * share + 0x800080) >> 8 & 0xFF00FF) |
           (((ink >> 8 & 0xFF00FF) * share + 0x800080) & 0xFF00FF00);
}

std::uint32_t OneMinusAlpha(std::uint32_t ink) {  // how much of the pixel below stays visible, 0 to 256
    const std::uint32_t alpha = ink >> 24;
    // The shift makes an opaque ink hide the pixel completely: 256 - 255 - 1 = 0. Alpha 0 gives
    // 256, which keeps the pixel exactly.
    return 256 - alpha - (alpha >> 7);
}

void Blend(std::uint32_t& pixel, std::uint32_t ink) {
    // The sum fits only because no channel of the ink exceeds its alpha. With alpha 128, a channel
    // of 255 shrinks to 127, and 127 + 128 = 255; more would carry into the next channel.
    pixel = Scaled(pixel, OneMinusAlpha(ink)) + ink;
}

// Draws a colour over a row of pixels. Up to three pixels after these are written too, but keep their colour.
void Blend(std::uint32_t* pixels, int count, std::uint32_t ink) {
    const auto through = std::uint16_t(OneMinusAlpha(ink));
    if (through == 0 && count > 16) return void(std::fill_n(pixels, count, ink));
    for (; count > 0; count -= 4, pixels += 4) {
        Pixels below, laid = Pixels{} + ink;
        std::memcpy(&below, pixels, sizeof(below));
        if (through) {
            const auto halves = Halves(below);
            laid +=
                Pixels((((halves & 255) * through + 128) >> 8) + (((halves >> 8) * through + 128) & 0xFF00));
        }
        // The comparison sets all bits of the lanes that belong to the row. With a count of 2,
        // pixels 0 and 1 get the new colour, and the others what was read.
        const auto isMeant = Pixels(Ints{0, 1, 2, 3} < count);
        laid = (laid & isMeant) | (below & ~isMeant);
        std::memcpy(pixels, &laid, sizeof(laid));
    }
}

// The first pixel whose centre lies after `place`, within the range from `low` to `high`.
int FirstPixelAfter(float place, int low, int high) {
    // Clamps first, so that a distant place can't overflow the integer. The centre of pixel 2 is
    // at 2.5: a place of 2.4 gives 2, but 2.5 gives 3, as the centre must lie after it.
    return int(std::max(float(low), std::min(place, float(high))) + 0.5f);
}

// Calls row(y, from, to) for the pixels whose centres lie in a triangle. Adjacent triangles neither overlap
// nor leave gaps, as points on an edge are always calculated from its upper end.
template <class Piece, class F>
void ForRows(const Piece& piece, F&& row) {
    const Vector2 a = piece.a, b = piece.b, c = piece.c;
    // Needs the corners sorted by y, as Add leaves them. The edge from a to c bounds each row on
    // one side, the two others in turn on the other. A horizontal edge causes a division by zero,
    // but no painted row uses the result: row centres lie after a.y and not after c.y, so if a.y
    // == b.y they take `lower`, and if b.y == c.y `upper`.
    const float whole = (c.x - a.x) / (c.y - a.y), upper = (b.x - a.x) / (b.y - a.y),
                lower = (c.x - b.x) / (c.y - b.y);
    const Floats left = Floats{} + float(piece.area.left), right = Floats{} + float(piece.area.right);
    // Rounds like FirstPixelAfter, for four rows at once. It gives both the start and the
    // exclusive end of a row, so a pixel on a shared edge goes to just one triangle.
    auto column = [&](Floats x) {
        x = x < right ? x : right;
        x = x > left ? x : left;
        return __builtin_convertvector(x + 0.5f, Ints);
    };
    const int bottom = FirstPixelAfter(c.y, piece.area.top, piece.area.bottom);
    for (int y = FirstPixelAfter(a.y, piece.area.top, piece.area.bottom); y < bottom; y += 4) {
        const Floats at = Floats{0.5f, 1.5f, 2.5f, 3.5f} + float(y);
        const Floats one = a.x + (at - a.y) * whole,
                     other = at <= b.y ? a.x + (at - a.y) * upper : b.x + (at - b.y) * lower;
        const Ints from = column(one < other ? one : other), to = column(one < other ? other : one);
        for (int i = 0; i < std::min(4, bottom - y); ++i)
            if (from[i] < to[i]) row(y + i, from[i], to[i]);
    }
}

Vector4 UnpackChannels(std::uint32_t ink) {
    return {ink & 255, ink >> 8 & 255, ink >> 16 & 255, ink >> 24};
}
std::uint32_t PackChannels(Vector4 parts) {
    // With premultiplied alpha, no colour channel may exceed the alpha.
    const glm::uvec4 bytes(glm::clamp(parts, 0.f, std::max(0.f, parts.w)) + 0.5f);
    return bytes.x | bytes.y << 8 | bytes.z << 16 | bytes.w << 24;
}

// Coverage at a point of the glyph atlas, 0 to 256, with bilinear filtering.
std::uint32_t Covered(Vector2 spot) {
    constexpr int SIDE = GlyphAtlas::SIDE;
    // Texel centres lie at .5, so this finds the upper left of the four texels to mix. The limit
    // SIDE - 2 keeps its right and lower neighbours inside the atlas.
    const Vector2 corner = glm::clamp(spot - 0.5f, 0.f, float(SIDE - 2));
    const glm::ivec2 whole(corner), part((corner - Vector2(whole)) * 16.f);
    const std::uint8_t* at = &GlyphAtlas::Pixels()[std::size_t(whole.y * SIDE + whole.x)];
    // The weights are in sixteenths and add up to 256. Four texels of 255 give 65280; adding 65280
    // / 255 = 256 makes 65536, so full coverage is exactly 256 and leaves the ink unchanged.
    const int covered = (at[0] * (16 - part.x) + at[1] * part.x) * (16 - part.y) +
                        (at[SIDE] * (16 - part.x) + at[SIDE + 1] * part.x) * part.y;
    return std::uint32_t(covered + covered / 255) >> 8;
}

// The colour at a point of a texture, with bilinear filtering.
Vector4 Texel(const Texture2D& texture, Vector2 spot) {
    const glm::ivec2 last(texture.width - 1, texture.height - 1);
    const Vector2 corner = glm::clamp(spot - 0.5f, Vector2(0), Vector2(last));
    const glm::ivec2 low(corner), high = glm::min(low + 1, last);
    auto at = [&](int x, int y) {
        const std::uint8_t* pixel = &texture.pixels[std::size_t(y * texture.width + x) * 4];
        return Vector4(pixel[2], pixel[1], pixel[0], pixel[3]);
    };
    const Vector2 part = corner - Vector2(low);
    return glm::mix(glm::mix(at(low.x, low.y), at(high.x, low.y), part.x),
                    glm::mix(at(low.x, high.y), at(high.x, high.y), part.x), part.y);
}

}  // namespace

// The four extra pixels per row receive what Blend writes beyond the right edge. Tile counts round
// up: 1000 pixels need (1000 + 255) / 256 = 4 columns. `fadeTarget` copies the zeroed pixels, so
// it starts transparent. hardware_concurrency() can return 0, hence the lower limit of one thread.
SoftwareRenderer::SoftwareRenderer(int width, int height)
    : width(width),
      height(height),
      stride(width + 4),
      columns((width + TILE_WIDTH - 1) / TILE_WIDTH),
      pixels(std::size_t(stride * height)),
      fadeTarget(pixels),
      tiles(std::size_t(columns * ((height + TILE_HEIGHT - 1) / TILE_HEIGHT))),
      threadPool(std::clamp(int(std::thread::hardware_concurrency()), 1, 4)) {}

// Rounds outwards and turns y over: with a height of 600, an area from y = 0 to 50 fills rows 550
// to 599. The tiles' lists don't record it, so Paint doesn't take it for a change.
void SoftwareRenderer::Fill(const Rect& area, Color color) {
    const glm::ivec2 low = glm::clamp(glm::ivec2(glm::floor(area.min)), {0, 0}, {width, height}),
                     high = glm::clamp(glm::ivec2(glm::ceil(area.max)), {0, 0}, {width, height});
    for (int y = height - high.y; y < height - low.y; ++y)
        std::fill_n(&pixels[std::size_t(y * stride + low.x)], high.x - low.x,
                    Premultiplied(PackColor(color.WithAlpha(1))));
}

void SoftwareRenderer::Paint(const FrameList& list, const Rect& picture, Color background) {
    int first = 0, end = 0;
    const bool wasAtlasCleared =
        GlyphAtlas::TakeChangedRows(first, end) && first == 0;  // row 0 changes only if the atlas is cleared
    const bool haveTexturesChanged = list.Textures() != textures;
    textures = list.Textures();
    for (Tile& tile : tiles) {
        tile.pieces.swap(tile.piecesBefore);
        tile.slopes.swap(tile.slopesBefore);
        tile.pieces.clear();
        tile.slopes.clear();
        // Pieces refer to textures by index and to glyphs by their place in the atlas, so equal
        // pieces may now look different. An empty old list forces a repaint.
        if (wasAtlasCleared || haveTexturesChanged) tile.piecesBefore.clear();
    }
    DistributeToTiles(list, picture, background);
    // Each thread paints whole rows of tiles, as painting a tile also writes the first pixels of the next
    // one.
    threadPool.ParallelFor(int(tiles.size()) / columns, [&](int row) {
        for (int i = row * columns; i < (row + 1) * columns; ++i) PaintTile(tiles[std::size_t(i)]);
    });
}

void SoftwareRenderer::DistributeToTiles(const FrameList& list, const Rect& picture, Color background) {
    // `corner` is the lower left of the picture, counted from the top of the image. If image and
    // picture are 600 high and the screen is 300, y = 100 becomes 600 - 100 * 2 = 400.
    const Vector2 corner(std::floor(picture.min.x), float(height) - std::floor(picture.min.y)),
        scale = picture.Size() / list.ScreenSize() * Vector2(1, -1);
    auto place = [&](Vector2 at) { return corner + at * scale; };
    auto areaOf = [&](const Rect& rect) {
        const Vector2 low = glm::floor(place({rect.min.x, rect.max.y})),
                      high = glm::ceil(place({rect.max.x, rect.min.y})), size(width, height);
        const glm::i16vec2 from(glm::clamp(low, Vector2(0), size)), to(glm::clamp(high, Vector2(0), size));
        return Area{from.x, from.y, to.x, to.y};
    };
    const Area whole = areaOf({Vector2(0), list.ScreenSize()});
    // Comes first in each tile, so that a repaint covers what the last frame left inside the
    // picture.
    Add({Piece::Background, false, Premultiplied(PackColor(background.WithAlpha(1))), whole, {}, {}, {}, 0});

    using Batch = FrameList::Batch;
    for (const Batch& batch : list.Batches()) {
        Piece piece{Piece::SingleColor,
                    batch.isInFade,
                    0,
                    batch.clip.IsNothing() ? whole : areaOf(batch.clip),
                    {},
                    {},
                    {},
                    0};
        // Adds the triangle, with values that are interpolated linearly between its corners.
        using Corners = std::array<Vector4, 3>;
        auto addSloping = [&](const auto&... values) {
            const Vector2 ab = piece.b - piece.a, ac = piece.c - piece.a;
            // Twice the signed area. The sign cancels out in the slopes, so the corners may run
            // either way round.
            const float area = ab.x * ac.y - ab.y * ac.x;
            if (area == 0) return;
            auto slopeOf = [&](const Corners& at) {
                const Vector4 b = (at[1] - at[0]) / area, c = (at[2] - at[0]) / area;
                // The change per pixel in x and y. With corners (0, 0), (4, 0), (0, 4) and values
                // 0, 8, 0, `area` is 16, b is 0.5 and c is 0, so x = 0.5 * 4 = 2 and y = 0.
                // `origin` is the value at the image's corner, so it still holds after Add has
                // reordered the triangle's corners.
                Slope slope{{}, b * ac.y - c * ab.y, c * ab.x - b * ac.x};
                slope.origin = at[0] - slope.x * piece.a.x - slope.y * piece.a.y;
                return slope;
            };
            Add(piece, std::array{slopeOf(values)...});
        };
        auto colorsOf = [](const auto&... corners) {
            return Corners{UnpackChannels(Premultiplied(corners.color))...};
        };
        if (batch.kind == Batch::FadedLayer) {
            piece.kind = Piece::FadeTarget;
            // The first corner's alpha counts for the whole layer. The pieces of the fade must be
            // listed before this one, which empties their target.
            piece.ink = list.Corners()[list.Indices()[batch.first]].color >> 24;
            Add(piece);
        } else if (batch.kind == Batch::Text) {
            const bool isTextured = batch.texture >= 0;
            piece.kind = isTextured ? Piece::Textured : Piece::Glyph;
            const DrawList::GlyphVertex* corners = &list.TextCorners()[batch.first];
            for (const auto* end = corners + batch.count; corners < end; corners += 4)
                for (int half : {1, 2}) {
                    const DrawList::GlyphVertex &a = corners[0], &b = corners[half], &c = corners[half + 1];
                    piece.ink = isTextured ? std::uint32_t(batch.texture) : Premultiplied(a.color);
                    piece.a = place(a.position), piece.b = place(b.position), piece.c = place(c.position);
                    const Corners spots{Vector4(a.texture, 0, 0), Vector4(b.texture, 0, 0),
                                        Vector4(c.texture, 0, 0)};
                    // The colour must come before the texture coordinates, as PaintTile finds them
                    // by position.
                    if (isTextured)
                        addSloping(colorsOf(a, b, c), spots);
                    else
                        addSloping(spots);
                }
        } else {
            const bool isShaded = batch.kind == Batch::GradientShapes;
            if (isShaded) piece.kind = Piece::Shaded;
            // Matches the initial ink of 0. Successive triangles of one colour need just one
            // conversion; the first corner decides the colour.
            std::uint32_t color = 0;
            const std::uint32_t* triangle = &list.Indices()[batch.first];
            for (const std::uint32_t* end = triangle + batch.count; triangle < end; triangle += 3) {
                const ArtVertex &a = list.Corners()[triangle[0]], &b = list.Corners()[triangle[1]],
                                &c = list.Corners()[triangle[2]];
                piece.a = place(a.position), piece.b = place(b.position), piece.c = place(c.position);
                if (a.color != color) piece.ink = Premultiplied(color = a.color);
                if (isShaded)
                    addSloping(colorsOf(a, b, c));
                else
                    Add(piece);
            }
        }
    }
}

// Adds a piece to each tile that it may touch.
void SoftwareRenderer::Add(Piece piece, std::span<const Slope> slopes) {
    Area area = piece.area;
    // Relies on the order of Kind: those up to Textured are triangles, the later ones fill their
    // area.
    if (piece.kind <= Piece::Textured) {
        Vector2 &a = piece.a, &b = piece.b, &c = piece.c;
        if (b.y < a.y) std::swap(a, b);
        if (c.y < b.y) std::swap(b, c);
        if (b.y < a.y) std::swap(a, b);
        area = {std::int16_t(FirstPixelAfter(std::min(a.x, std::min(b.x, c.x)), area.left, area.right)),
                std::int16_t(FirstPixelAfter(a.y, area.top, area.bottom)),
                std::int16_t(FirstPixelAfter(std::max(a.x, std::max(b.x, c.x)), area.left, area.right)),
                std::int16_t(FirstPixelAfter(c.y, area.top, area.bottom))};
    }
    if (area.left >= area.right || area.top >= area.bottom) return;
    // Right and bottom are exclusive, hence the - 1. A piece from x = 250 to 300 goes to columns 0
    // and 1, as 250 to 256 and 256 to 300.
    for (int row = area.top / TILE_HEIGHT; row <= (area.bottom - 1) / TILE_HEIGHT; ++row)
        for (int column = area.left / TILE_WIDTH; column <= (area.right - 1) / TILE_WIDTH; ++column) {
            Tile& tile = tiles[std::size_t(row * columns + column)];
            piece.area = {std::int16_t(std::max<int>(area.left, column * TILE_WIDTH)),
                          std::int16_t(std::max<int>(area.top, row * TILE_HEIGHT)),
                          std::int16_t(std::min<int>(area.right, (column + 1) * TILE_WIDTH)),
                          std::int16_t(std::min<int>(area.bottom, (row + 1) * TILE_HEIGHT))};
            if (!slopes.empty()) {
                // Each tile has its own copies, so that it can be compared and painted alone. The
                // index must be taken before the insertion.
                piece.slope = std::uint32_t(tile.slopes.size());
                tile.slopes.insert(tile.slopes.end(), slopes.begin(), slopes.end());
            }
            tile.pieces.push_back(piece);
        }
}

void SoftwareRenderer::PaintTile(Tile& tile) {
    // If nothing differs, the pixels of the last frame stay. Slopes need their own comparison, as
    // pieces hold only an index.
    if (tile.pieces == tile.piecesBefore && tile.slopes == tile.slopesBefore) return;
    for (const Piece& piece : tile.pieces) {
        std::uint32_t* target = piece.isInFade ? fadeTarget.data() : pixels.data();
        auto slopeAt = [&](int x, int y, std::uint32_t which = 0) {
            const Slope& slope = tile.slopes[piece.slope + which];
            return slope.origin + slope.x * (float(x) + 0.5f) + slope.y * (float(y) + 0.5f);
        };
        switch (piece.kind) {
            case Piece::SingleColor:
                ForRows(piece, [&](int y, int from, int to) {
                    Blend(target + y * stride + from, to - from, piece.ink);
                });
                break;
            case Piece::Shaded:
                ForRows(piece, [&](int y, int from, int to) {
                    Vector4 parts = slopeAt(from, y);
                    for (int x = from; x < to; ++x, parts += tile.slopes[piece.slope].x)
                        Blend(target[y * stride + x], PackChannels(parts));
                });
                break;
            case Piece::Glyph:
                ForRows(piece, [&](int y, int from, int to) {
                    Vector4 spot = slopeAt(from, y);
                    for (int x = from; x < to; ++x, spot += tile.slopes[piece.slope].x)
                        if (const std::uint32_t covered = Covered(spot))
                            Blend(target[y * stride + x], Scaled(piece.ink, covered));
                });
                break;
            case Piece::Textured:
                ForRows(piece, [&](int y, int from, int to) {
                    for (int x = from; x < to; ++x)
                        Blend(target[y * stride + x],
                              PackChannels(slopeAt(x, y) * Texel(*textures[piece.ink], slopeAt(x, y, 1)) /
                                           255.f));
                });
                break;
            case Piece::Background:
                for (int y = piece.area.top; y < piece.area.bottom; ++y)
                    std::fill(target + y * stride + piece.area.left, target + y * stride + piece.area.right,
                              piece.ink);
                break;
            case Piece::FadeTarget: {
                // Stretches 255 to 256, so that a layer with full alpha keeps its exact colours.
                const std::uint32_t share = piece.ink + (piece.ink >> 7);
                // Blends the finished layer as a whole, so shapes that overlap in it don't shine
                // through each other. Each pixel is set back to 0, even if the share is 0, since
                // the next fade needs an empty target.
                for (int y = piece.area.top; y < piece.area.bottom; ++y)
                    for (int i = y * stride + piece.area.left; i < y * stride + piece.area.right; ++i)
                        if (fadeTarget[std::size_t(i)])
                            Blend(pixels[std::size_t(i)],
                                  Scaled(std::exchange(fadeTarget[std::size_t(i)], 0), share));
                break;
            }
        }
    }
}
