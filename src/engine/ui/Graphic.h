#pragma once
// What elements show: pieces, texts, skeletons, effects.

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/render/Renderer.h"
#include "engine/ui/Element.h"

// Its place in the order is that of its object in the tree. Touches pass through it.
class Graphic : public Component {
public:
    FIELDS(Graphic, Component, tint)
    Color Tint() const { return tint; }  // a text's colour; all colours of a picture are multiplied by it
    void SetTint(Color color) { tint = color; }
    void SetAlpha(float alpha) { tint.a = alpha; }
    void SetInk(std::string_view name);  // of assets/ui/inks.json; the alpha stays
    Ref<Element> Rectangle() const { return Get<Element>(); }
    virtual void Draw(DrawList& list, const Element& element, float alpha) const = 0;

protected:
    Color tint;
};

// A piece of assets/ui/pieces: stretched by its slices, with its shadow, sinking when pressed; or any
// drawing.
class Image : public Graphic {
public:
    FIELDS(Image, Graphic, piece, art, artPart, artOffset, artScale, fill)
    const std::string& Piece() const { return piece; }
    void SetPiece(std::string name);  // "" shows nothing
    // Any drawing or part of one, as large as fits into the element: "figures/RobinHood", "head".
    void SetArt(std::string artPath, std::string part = "");
    // The same where the content wants it: its own 0,0 so far from the middle, and its scale.
    void SetArt(std::string artPath, std::string part, Vector2 offset, float scale);
    // Art is seen only inside this convex outline around the middle, counter-clockwise; {}: all of it.
    void SetCutout(std::vector<Vector2> outline);
    float Fill() const { return fill; }
    void SetFill(float amount) { fill = amount; }  // shows so much of it from the left, 0 to 1
    Vector2 PieceSize() const;
    bool isPressed = false;  // shows the piece NAME_pressed, if there is one
    float Sink() const;      // how far that one's face lies lower
    void Draw(DrawList& list, const Element& element, float alpha) const override;

    // Words that are cut out have pieces in other languages: with "chinese", NAME_chinese is shown where it
    // exists.
    static void SetLanguage(std::string name);

private:
    void DrawArt(DrawList& list, const Matrix4& middle, Vector2 size, Color color) const;
    void CutOut(const Art& drawing, int part, const Matrix4& place, float scale) const;

    std::string piece, art, artPart;
    std::optional<Vector2> artOffset;
    float artScale = 1, fill = 1;
    std::vector<Vector2> cutout;
    mutable std::vector<ArtVertex> cutCorners;  // what is left of the art; made when it is first drawn
    mutable std::vector<std::uint32_t> cutTriangles;
};

// A text in the canvas. A key of the texts' table is shown in the player's language and follows it.
class Label : public Graphic {
public:
    FIELDS(Label, Graphic, key, values, text, style)
    const std::string& Text() const;    // as it is shown
    void SetText(std::string newText);  // as it stands
    void SetKey(std::string newKey, std::vector<std::string> newValues = {});
    TextStyle style;  // but for the colour, which is the tint
    // Takes over the colours around the letters, and the ink: content names looks of texts like this.
    void SetInks(const TextStyle& look);
    void Draw(DrawList& list, const Element& element, float alpha) const override;
    Vector2 TextSize() const;  // with all the room it wants

    // How keys become texts; the localisation sets it, and calls RefreshAll when the language changes.
    static void SetTranslator(std::function<std::string(const std::string& key)> translator);
    static void RefreshAll();

private:
    void Changed();
    const TextLayout& Set(float width) const;

    std::string key;
    std::vector<std::string> values;
    mutable std::string text;
    mutable int translated = -1;  // in which round of RefreshAll
    mutable TextLayout layout;
    mutable TextStyle layoutStyle;
    mutable float layoutWidth = -1;
};

// A figure, a chest, a card: the Skeleton on its object, 0,0 in the middle of its element.
class SkeletonGraphic : public Graphic {
public:
    FIELDS(SkeletonGraphic, Graphic)
    void OnEnable() override;
    void Draw(DrawList& list, const Element& element, float alpha) const override;
};

// The ParticleEffect on its object, a pixel for each unit.
class EffectGraphic : public Graphic {
public:
    FIELDS(EffectGraphic, Graphic)
    void OnEnable() override;
    void Draw(DrawList& list, const Element& element, float alpha) const override;
};

// Shows the elements below its object in the world, a unit for each pixel: amounts that rise from a fighter.
class WorldCanvas : public Renderer {
public:
    FIELDS(WorldCanvas, Renderer)
    ::Rect Bounds() const override;
    void Draw(DrawList& list) const override;
};

// Looks of texts in content: {"ink": "paper", "shade": "fire_dark", "rim": ...}.
template <>
struct Value<TextStyle> : PlainValue<TextStyle> {
    static void Read(TextStyle& style, const Json& json, Reader& reader);
    static Json Write(const TextStyle& style);
};
