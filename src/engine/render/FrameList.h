#pragma once
// Gathers what a frame draws: everything goes into a few large lists, already where it will be on the screen,
// so that the device needs few calls.

#include <optional>

#include "engine/render/DrawList.h"

class FrameList final : public DrawList {
public:
    struct Batch {
        enum Kind {
            Paper,
            OpaquePaper,  // nothing shines through, so it needs no blending
            ShadedPaper,  // its triangles' corners differ in colour
            Text,
            Aside,  // what the batches before it drew aside: two triangles whose tint fades it
        };
        Kind kind;
        bool isAside;                // drawn on a sheet of its own, not into the picture
        std::uint32_t first, count;  // indices; for text the number of glyphs' corners
        Rect clip;                   // Nothing(): everywhere
        int texture;                 // that its text is cut from; -1: the atlas of letters
    };

    // Empties it. The screen in virtual pixels, and how many real pixels each of them has.
    void Begin(Vector2 screenSize, float pixelScale);

    // When all is there: leaves out the triangles beside the screen, and finds the large opaque areas and
    // those of more than one colour.
    void Finish();

    // In virtual pixels from the bottom left.
    std::span<const ArtVertex> Corners() const { return {corners.data(), cornerCount}; }
    std::span<const std::uint32_t> Indices() const { return {indices.data(), indexCount}; }
    const std::vector<GlyphVertex>& TextCorners() const { return textCorners; }
    const std::vector<Batch>& Batches() const { return batches; }
    const std::vector<TextureRef>& Textures() const { return textures; }
    Vector2 ScreenSize() const { return screen.max; }

    void Part(const Art& art, int part, const Matrix4& place, Color tint) override;
    void Group(const Art& art, int part, const Matrix4& place, Color tint,
               std::span<const PartPose> poses) override;
    void Silhouette(const Art& art, int part, const Matrix4& place, Color color,
                    std::span<const int> without) override;
    void Triangles(std::span<const ArtVertex> vertices, std::span<const std::uint32_t> indices,
                   const Matrix4& place, Color tint) override;
    void Glyphs(std::span<const GlyphVertex> quads, const Matrix4& place, Color tint,
                const TextureRef& texture) override;
    void Clip(const Rect& area) override { clip = area; }
    void BeginFade(float alpha) override;
    void EndFade() override;
    void View(const Matrix4& newView) override { view = newView; }
    Matrix4 ToPixels(const Matrix4& place) const override;

private:
    struct Flat {  // a place in the plane
        Vector2 x, y, origin;
        Vector2 operator*(Vector2 p) const { return x * p.x + y * p.y + origin; }
    };
    struct Fade {  // and where in the lists it began
        float alpha;
        std::size_t firstBatch, firstCorner, firstTextCorner;
    };
    Flat ToScreen(const Matrix4& place) const;
    bool IsSeen(const Rect& bounds, const Flat& flat) const;
    ArtVertex* Take(std::span<const std::uint32_t> newIndices, std::size_t newCorners,
                    std::uint32_t firstCorner, Batch::Kind kind = Batch::Paper);
    void Add(const Art& art, const Art::Run& run, const Flat& flat, Color tint);
    Batch& BatchFor(Batch::Kind kind, int texture = -1);
    void TakeOutVeil(Fade& from);

    // Larger than what is in use: filling them with zeros each frame would cost more than the rest.
    std::vector<ArtVertex> corners;
    std::vector<std::uint32_t> indices;
    std::size_t cornerCount = 0, indexCount = 0;
    std::vector<GlyphVertex> textCorners;
    std::vector<Batch> batches;
    std::vector<TextureRef> textures;
    Rect screen, clip = Rect::Nothing();
    std::optional<Fade> fade;
    Matrix4 view{1};
    float pixels = 1;
};
