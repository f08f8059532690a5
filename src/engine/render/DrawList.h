#pragma once
// What one frame draws: triangles and glyphs, each with a place and a tint, from back to front. Renderers and
// the canvas write it; the device (engine/render/Device.h) gathers it into a few draw calls.

#include <span>

#include "engine/render/Art.h"

// A picture out of pixels. The device keeps it for as long as somebody else does.
struct Texture2D {
    int width = 0, height = 0;
    std::vector<std::uint8_t> pixels;  // red, green, blue, alpha, multiplied into them; rows from the top
};
using TextureRef = std::shared_ptr<Texture2D>;

class DrawList {
public:
    virtual ~DrawList() = default;

    // How a part inside another is drawn, all that is inside it included.
    struct PartPose {
        int part;
        bool isShown = true;  // also when it is hidden in the file
        Matrix4 move{1};      // from where it is at rest; in the drawing's space
    };

    // What a part draws itself, without the parts inside it; also a hidden one. -1: the whole drawing, as it
    // is in its file. The tint multiplies its colours.
    virtual void Part(const Art& art, int part, const Matrix4& place, Color tint = {}) = 0;
    // A part with all that is inside it, but for hidden parts. Poses of outer parts come first.
    virtual void Group(const Art& art, int part, const Matrix4& place, Color tint = {},
                       std::span<const PartPose> poses = {}) = 0;
    // A part as one shape of one colour: shadows, flashes, rims. Parts of `without` are left out.
    virtual void Silhouette(const Art& art, int part, const Matrix4& place, Color color,
                            std::span<const int> without = {}) = 0;
    // Loose triangles. Their colours are straight: alpha isn't multiplied in.
    virtual void Triangles(std::span<const ArtVertex> vertices, std::span<const std::uint32_t> indices,
                           const Matrix4& place = Matrix4(1), Color tint = {}) = 0;
    // Glyphs from the atlas of engine/render/Text.h, or pieces of a texture: position, place in there (its
    // pixels, from the top) and colour for each corner, four corners around each glyph or piece.
    struct GlyphVertex {
        Vector2 position, texture;
        std::uint32_t color;
    };
    virtual void Glyphs(std::span<const GlyphVertex> quads, const Matrix4& place, Color tint = {},
                        const TextureRef& texture = {}) = 0;

    // What follows is seen only inside this area of the screen (virtual pixels from the bottom left), until
    // the next call; Nothing(): everywhere.
    virtual void Clip(const Rect& area) = 0;
    // What is drawn until EndFade is faded as one picture: nothing in it shines through what lies above. Not
    // one inside the other.
    virtual void BeginFade(float alpha) = 0;
    virtual void EndFade() = 0;
    // From the space of what follows to virtual pixels of the screen, from the bottom left: the camera's, the
    // canvas's. At first there is none: places are pixels.
    virtual void View(const Matrix4& view) = 0;
    // From this place to real pixels of the picture, from the bottom left.
    virtual Matrix4 ToPixels(const Matrix4& place) const = 0;

    // The two paper shadows of a part in the world. They lie `unit` times this way off, behind it and below,
    // and twice as far, in the view's space, however it is turned; behind is where a mirrored thing has its
    // front.
    static constexpr Vector2 SHADOW_WAY{-1.5f, -2.2f};
    void Shadow(const Art& art, int part, const Matrix4& place, float strength = 1, float unit = 1,
                std::span<const int> without = {});
    // The same where a part is mirrored without the thing that it belongs to, or the other way round: wings
    // that beat, paper that turns over.
    void Shadow(const Art& art, int part, const Matrix4& place, float strength, float unit,
                std::span<const int> without, bool isMirrored);
};

inline constexpr Color SHADOW_INK{0x15 / 255.f, 0x24 / 255.f, 0x2F / 255.f, 1};

std::uint32_t PackColor(const Color& color);
inline bool IsMirrored(const Matrix4& place) {
    return place[0].x * place[1].y < place[0].y * place[1].x;
}
inline Matrix4 Moved(const Matrix4& place, Vector2 by) {  // in the space around it
    Matrix4 moved = place;
    moved[3] += Vector4(by, 0, 0);
    return moved;
}
