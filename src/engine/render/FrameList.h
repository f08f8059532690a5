#pragma once
// Gathers everything that a frame draws into a few large vertex and index lists, already in screen
// coordinates, so that the device needs few draw calls.

#include <optional>

#include "engine/render/DrawList.h"

class FrameList final : public DrawList {
public:
    struct Batch {
        enum Kind {
            Shapes,
            OpaqueShapes,    // nothing shines through, so it needs no blending
            GradientShapes,  // the vertices of its triangles differ in colour
            Text,
            FadedLayer,  // draws the render target with the isInFade batches before it; the alpha of its own
                         // vertices fades them
        };
        Kind kind;
        bool isInFade;               // drawn into a separate render target, not into the image
        std::uint32_t first, count;  // range in Indices(), for Text in TextCorners()
        Rect clip;                   // Nothing(): no clipping
        int texture;                 // for Text: index in Textures(); -1: the glyph atlas
    };

    // Clears the list for a new frame. `screenSize` is in virtual pixels; `newPixelScale` is the number of
    // real pixels per virtual pixel.
    void Begin(Vector2 screenSize, float newPixelScale);

    // Call it when everything has been added. Removes triangles outside the screen, and gives large opaque
    // areas and triangles of several colours their own batches.
    void Finish();

    // In virtual pixels from the bottom left.
    std::span<const ArtVertex> Corners() const { return {corners.data(), cornerCount}; }
    std::span<const std::uint32_t> Indices() const { return {indices.data(), indexCount}; }
    const std::vector<GlyphVertex>& TextCorners() const { return textCorners; }
    const std::vector<Batch>& Batches() const { return batches; }
    const std::vector<TextureRef>& Textures() const { return textures; }
    Vector2 ScreenSize() const { return screen.max; }

    void Part(const Art& art, int part, const Matrix4& place, Color tint) override;
    void PartWithChildren(const Art& art, int part, const Matrix4& place, Color tint,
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
    struct Transform2D {
        Vector2 x, y, origin;
        Vector2 operator*(Vector2 p) const { return x * p.x + y * p.y + origin; }
    };
    struct Fade {  // a fade that has begun, and the sizes of the lists at that time
        float alpha;
        std::size_t firstBatch, firstCorner, firstTextCorner;
    };
    Transform2D ToScreen(const Matrix4& place) const;
    bool IsOnScreen(const Rect& bounds, const Transform2D& toScreen) const;
    ArtVertex* Take(std::span<const std::uint32_t> newIndices, std::size_t newCorners,
                    std::uint32_t firstCorner, Batch::Kind kind = Batch::Shapes);
    void Add(const Art& art, const Art::Run& run, const Transform2D& toScreen, Color tint);
    Batch& BatchFor(Batch::Kind kind, int texture = -1);
    void FadeVeilSeparately(Fade& from);

    // These two only grow; cornerCount and indexCount tell how much is in use. Resizing them in each frame
    // would fill them with zeros, which costs more than everything else here.
    std::vector<ArtVertex> corners;
    std::vector<std::uint32_t> indices;
    std::size_t cornerCount = 0, indexCount = 0;
    std::vector<GlyphVertex> textCorners;
    std::vector<Batch> batches;
    std::vector<TextureRef> textures;
    Rect screen, clip = Rect::Nothing();
    std::optional<Fade> fade;
    Matrix4 view{1};
    float pixelScale = 1;
};
