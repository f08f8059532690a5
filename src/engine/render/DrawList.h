#pragma once
// The interface for drawing a frame: triangles and glyphs, each with a transform and a tint, from back to
// front. Renderers and the canvas call it; FrameList gathers everything into a few draw calls for the device.

#include <span>

#include "engine/render/Art.h"

// An image. The device keeps a copy on the graphics card until nothing else refers to the image.
struct Texture2D {
    int width = 0, height = 0;
    std::vector<std::uint8_t> pixels;  // RGBA with premultiplied alpha; rows from the top
};
using TextureRef = std::shared_ptr<Texture2D>;

class DrawList {
public:
    virtual ~DrawList() = default;

    // Changes how a nested part is drawn, along with everything inside it.
    struct PartPose {
        int part;
        bool isShown = true;  // true shows it even if it is hidden in the file
        Matrix4 move{1};      // relative to its rest pose, in the drawing's space
    };

    // Draws a part without its nested parts, even if it is hidden. -1 draws the whole drawing, except for
    // hidden parts. Its colours are multiplied by `tint`.
    virtual void Part(const Art& art, int part, const Matrix4& place, Color tint = {}) = 0;
    // Draws a part with its nested parts, except for hidden ones. In `poses`, a part must come before the
    // parts inside it.
    virtual void PartWithChildren(const Art& art, int part, const Matrix4& place, Color tint = {},
                                  std::span<const PartPose> poses = {}) = 0;
    // Draws a part with its nested parts as one shape in a single colour, for shadows, flashes and outlines.
    // Leaves out the parts in `without`.
    virtual void Silhouette(const Art& art, int part, const Matrix4& place, Color color,
                            std::span<const int> without = {}) = 0;
    // Draws the given triangles. Their colours have straight alpha, not premultiplied.
    virtual void Triangles(std::span<const ArtVertex> vertices, std::span<const std::uint32_t> indices,
                           const Matrix4& place = Matrix4(1), Color tint = {}) = 0;
    // Draws quads with four vertices each, using a texture or, without one, the glyph atlas.
    // GlyphVertex::texture holds texture coordinates in pixels from the top left.
    struct GlyphVertex {
        Vector2 position, texture;
        std::uint32_t color;
    };
    virtual void Glyphs(std::span<const GlyphVertex> quads, const Matrix4& place, Color tint = {},
                        const TextureRef& texture = {}) = 0;

    // Clips everything drawn from now on to an area of the screen, in virtual pixels from the bottom left.
    // Rect::Nothing() ends the clipping.
    virtual void Clip(const Rect& area) = 0;
    // Fades everything that is drawn until EndFade as a whole, so that overlapping things don't show through
    // each other. Can't be nested.
    virtual void BeginFade(float alpha) = 0;
    virtual void EndFade() = 0;
    // Sets the transform for everything that is drawn next: from world or canvas coordinates to virtual
    // pixels of the screen, from the bottom left. By default, coordinates are virtual pixels.
    virtual void View(const Matrix4& view) = 0;
    // The transform from the space of `place` to real pixels of the image, from the bottom left.
    virtual Matrix4 ToPixels(const Matrix4& place) const = 0;

    // Draws the two paper shadows of a part in the world: one is offset by SHADOW_OFFSET times `unit`, the
    // other by about twice as much. The offset doesn't rotate with the part: it points down and backwards,
    // which is to the left, or to the right if the part is mirrored.
    static constexpr Vector2 SHADOW_OFFSET{-1.5f, -2.2f};
    void Shadow(const Art& art, int part, const Matrix4& place, float strength = 1, float unit = 1,
                std::span<const int> without = {});
    // The same for parts that are mirrored independently of their object, such as beating wings or paper that
    // turns over. `isMirrored`: whether the object itself is mirrored.
    void Shadow(const Art& art, int part, const Matrix4& place, float strength, float unit,
                std::span<const int> without, bool isMirrored);
};

inline constexpr Color SHADOW_INK{0x15 / 255.f, 0x24 / 255.f, 0x2F / 255.f, 1};

std::uint32_t PackColor(const Color& color);
inline bool IsMirrored(const Matrix4& place) {
    return place[0].x * place[1].y < place[0].y * place[1].x;
}
inline Matrix4 Moved(const Matrix4& place, Vector2 by) {  // by an offset in the parent's space
    Matrix4 moved = place;
    moved[3] += Vector4(by, 0, 0);
    return moved;
}
