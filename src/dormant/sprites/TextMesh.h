#pragma once
// A text as a mesh, with one quad for each letter. It can group digits, shorten numbers, and fit into a
// maximum width and height or a layout cell. Tags in the text set colours: "Take
// <color=rgb(255;0;0)>all</color>", or those in Constants::TextColorTags.

#include "dormant/sprites/Sprites.h"
#include "ui/toolkit/Flat2DFontData.h"

// One size of the game's font. Glyphs and their widths come from the engine's font.
class Flat2DFont : public Flat2DFontData {
public:
    FIELDS(Flat2DFont, Flat2DFontData, size, lineHeight, invOrthoSize, halfTargetHeight,
           resultMeshCustomOffset, material, spriteCollection)
    float size = 40, lineHeight = 48;  // units
    float invOrthoSize = 1, halfTargetHeight = 1;
    Vector3 resultMeshCustomOffset{0};
    Ref<Material> material;
    SpriteCollection spriteCollection;  // sprites of the glyphs, or null
};

ENUM(LineBreakMode, ScaleDown = 0, LineBreak = 1, ThreeDots = 2, DoNothing = 3)
ENUM(TextAnchor, UpperLeft = 0, UpperCenter = 1, UpperRight = 2, MiddleLeft = 3, MiddleCenter = 4,
     MiddleRight = 5, LowerLeft = 6, LowerCenter = 7, LowerRight = 8)

struct Flat2DLetter {
    char32_t sign;
    Color color;  // set by tags; multiplied by the colour of the mesh
};
using Flat2DColoredText = std::vector<Flat2DLetter>;

struct Flat2DTextMeshData {
    Ref<Flat2DFont> font;
    std::string text;  // or a localisation key
    Vector3 scale{1};
    float spacing = 0;                           // units after each letter
    float maxTextLength = 0, maxTextHeight = 0;  // 0: no limit
    LineBreakMode breakMode = LineBreakMode::ScaleDown;
    float lineSpacing = 0;  // additional line height in percent
    bool disableNumberGrouping = false, useShortNumbers = false;
    // `color` is the colour of the letters. With useGradient it is their colour at the top, and color2 the
    // one at the bottom. If the text contains tags, the letters outside the tags are also multiplied by
    // colorS.
    Color color, color2, colorS;
    bool useGradient = false;
    TextAnchor anchor = TextAnchor::MiddleCenter;
    int renderLayer = 0;
    bool kerning = false;
    int prewarmedCharactersCount = 0;
    bool shouldScaleInCellSize = false;  // scales the text up or down to fill its cell
    RECORD(Flat2DTextMeshData, font, text, scale, spacing, maxTextLength, maxTextHeight, breakMode,
           lineSpacing, disableNumberGrouping, useShortNumbers, color, color2, colorS, useGradient, anchor,
           renderLayer, kerning, prewarmedCharactersCount, shouldScaleInCellSize)
};

class Flat2DTextMesh : public Flat2DBaseMesh, public ILayoutCellHandler, public ITweenColor {
public:
    FIELDS(Flat2DTextMesh, Flat2DBaseMesh, data)

    const Flat2DTextMeshData& Data() const { return data; }
    // Changes a value: `mesh->Set(&Flat2DTextMeshData::text, "12000")`. Updates the mesh after the frame.
    template <class T>
    void Set(T Flat2DTextMeshData::* member, const std::type_identity_t<T>& value) {
        if constexpr (std::equality_comparable<T>)
            if (data.*member == value) return;
        const int layer = data.renderLayer;
        data.*member = value;
        if (data.renderLayer != layer) SetOrder(data.renderLayer);
        formattedTextCache.reset();
        needsUpdate = true;
    }
    const Flat2DColoredText& FormattedColoredText();
    std::string FormattedText();  // as shown, with its line breaks
    float LineBreakScale();       // scale that makes the text fit

    ::Bounds CurrentMeshBounds();
    ::Bounds GetEstimatedMeshBoundsForString(const std::string& text);
    std::array<Vector3, 4> LastLetterVertices() const;
    void MakePixelPerfect();
    bool UsesSpriteCollection(const SpriteCollection& collection) const;
    void ForceBuild() { needsUpdate = true; }
    void Commit();

    void RepositionForCell(const LayoutCellInfo& cell) override;
    Color TweenedColor() const override { return data.color; }
    void SetTweenedColor(const Color& color) override;

    void OnWake() override;
    void OnAfterFrame() override;

protected:
    void RoundShiftChanged() override { needsUpdate = true; }
    void DrawMesh(DrawList& list) const override;

private:
    struct Formatted {
        Flat2DColoredText text;
        float scale = 1;
    };
    Formatted Format(const std::string& text) const;
    float Advance(const Flat2DColoredText& text, std::size_t index, float scale) const;
    Vector2 Measure(const Flat2DColoredText& text, float scale) const;
    float LineStep(float scale) const;
    void BreakLines(Flat2DColoredText& text) const;
    void Ellipsize(Flat2DColoredText& text) const;

    Flat2DTextMeshData data;
    std::optional<Formatted> formattedTextCache;
    std::vector<char32_t> shown;  // the letter of each quad; 0: none
    bool needsUpdate = true;
};
