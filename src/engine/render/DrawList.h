#pragma once
// What one frame draws: ranges of shared triangles with a place and a tint, in order, gathered into a few
// draw calls. Renderers and the canvas write it; the device (engine/render/Device.h) draws it.

#include <span>

#include "engine/render/Art.h"

class DrawList {
public:
    virtual ~DrawList() = default;

    // Triangles of a part (or of the whole drawing for part -1) at a place. The tint multiplies its colours.
    virtual void Part(const Art& art, int part, const Matrix4& place, Color tint = {}) = 0;
    // Its silhouette in one ink: shadows, flashes, rims.
    virtual void Silhouette(const Art& art, int part, const Matrix4& place, Color color) = 0;
    // Loose triangles, in the space of the view.
    virtual void Triangles(std::span<const ArtVertex> vertices, std::span<const std::uint32_t> indices,
                           const Matrix4& place = Matrix4(1), Color tint = {}) = 0;
    // Glyphs from the atlas: position, texture place and colour for each corner, four corners a glyph.
    struct GlyphVertex {
        Vector2 position, texture;
        std::uint32_t color;
    };
    virtual void Glyphs(std::span<const GlyphVertex> quads, const Matrix4& place, Color tint = {}) = 0;

    // What follows is seen only inside this area, until the next call (Nothing(): everywhere).
    virtual void Clip(const Rect& area) = 0;
    // From the space of what follows to the screen: the camera's, or the canvas's.
    virtual void View(const Matrix4& view) = 0;

    // The two paper shadows of a part: ink, offset in the view's space, never turned.
    void Shadow(const Art& art, int part, const Matrix4& place, float strength = 1, float unit = 1);
};
