#pragma once
// Components that draw elements: images, texts, skeletons, effects.

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/render/Renderer.h"
#include "engine/ui/Element.h"

// Draws its element, in the order of the object tree. Lets touches pass through.
class Graphic : public Component {
public:
    FIELDS(Graphic, Component, tint)
    Color Tint() const { return tint; }  // a text's colour; all colours of an image are multiplied by it
    void SetTint(Color color) { tint = color; }
    void SetAlpha(float alpha) { tint.a = alpha; }
    void SetInk(std::string_view name);  // a colour from assets/ui/inks.json; keeps the alpha
    Ref<Element> Rectangle() const { return Get<Element>(); }
    virtual void Draw(DrawList& list, const Element& element, float alpha) const = 0;

protected:
    Color tint;
};

// Shows a piece: a drawing from assets/ui/pieces, with nine-slice scaling and shadows. Can also show any
// other drawing.
class Image : public Graphic {
public:
    FIELDS(Image, Graphic, piece, art, artPart, artOffset, artScale, fill)
    const std::string& Piece() const { return piece; }
    void SetPiece(std::string name);  // "" shows nothing
    // Any drawing or part of one, as large as fits into the element: "figures/RobinHood", "head".
    void SetArt(std::string artPath, std::string part = "");
    // The same with a given scale, and with the art's own 0,0 at `offset` from the element's middle.
    void SetArt(std::string artPath, std::string part, Vector2 offset, float scale);
    // Clips the art to this outline around the element's middle. It must be convex and counter-clockwise; {}
    // shows all of the art.
    void SetClipOutline(std::vector<Vector2> outline);
    float Fill() const { return fill; }
    void SetFill(float amount) { fill = amount; }  // shows only this fraction of it, from the left; 0 to 1
    Vector2 PieceSize() const;
    bool isPressed = false;    // shows the piece NAME_pressed, if there is one
    float PressDepth() const;  // how far the face of the pressed piece is lowered
    void Draw(DrawList& list, const Element& element, float alpha) const override;

    // Some pieces contain words. They have translated versions: with "chinese", NAME_chinese is shown if it
    // exists.
    static void SetLanguage(std::string name);

private:
    void DrawArt(DrawList& list, const Matrix4& middle, Vector2 size, Color color) const;
    void ClipArt(const Art& drawing, int part, const Matrix4& place, float scale) const;

    std::string piece, art, artPart;
    std::optional<Vector2> artOffset;
    float artScale = 1, fill = 1;
    std::vector<Vector2> clipOutline;
    mutable std::vector<ArtVertex> cutCorners;  // the clipped art, computed when it is first drawn
    mutable std::vector<std::uint32_t> cutTriangles;
};

// Shows a text. If it is set by its key in the text table, it is translated, also after a change of language.
class Label : public Graphic {
public:
    FIELDS(Label, Graphic, key, values, text, style)
    const std::string& Text() const;    // after translation
    void SetText(std::string newText);  // shown as it is, without translation
    void SetKey(std::string newKey, std::vector<std::string> newValues = {});
    TextStyle style;  // except for its colour: the tint is used instead
    // Copies only the colours of a text style: ink, shade and rim.
    void SetInks(const TextStyle& look);
    void Draw(DrawList& list, const Element& element, float alpha) const override;
    Vector2 TextSize() const;  // on one line, however long

    // Sets the function that translates keys. After a change of language, RefreshAll updates all texts.
    static void SetTranslator(std::function<std::string(const std::string& key)> translator);
    static void RefreshAll();

private:
    void InvalidateText();
    const TextLayout& Set(float width) const;

    std::string key;
    std::vector<std::string> values;
    mutable std::string text;
    mutable int translatedVersion = -1;  // `languageVersion` (in Graphic.cpp) when `text` was translated
    mutable TextLayout layout;
    mutable TextStyle layoutStyle;
    mutable float layoutWidth = -1;
};

// Draws the Skeleton on the same object (a fighter, a chest, a card), with its 0,0 in the element's middle.
class SkeletonGraphic : public Graphic {
public:
    FIELDS(SkeletonGraphic, Graphic)
    void OnEnable() override;
    void Draw(DrawList& list, const Element& element, float alpha) const override;
};

// Draws the ParticleEffect on the same object, at one pixel per unit.
class EffectGraphic : public Graphic {
public:
    FIELDS(EffectGraphic, Graphic)
    void OnEnable() override;
    void Draw(DrawList& list, const Element& element, float alpha) const override;
};

// Draws its element, with everything in it, in the world instead of on the canvas, at one world unit per
// pixel: for example, damage numbers.
class WorldCanvas : public Renderer {
public:
    FIELDS(WorldCanvas, Renderer)
    ::Rect Bounds() const override;
    void Draw(DrawList& list) const override;
};

// The colours of a text in content files: {"ink": "paper", "shade": "fire_dark", "rim": ...}.
template <>
struct Value<TextStyle> : PlainValue<TextStyle> {
    static void Read(TextStyle& style, const Json& json, Reader& reader);
    static Json Write(const TextStyle& style);
};
