#pragma once
// The canvas: rectangles in virtual pixels (1080 high), y up. The object of an element stands at its pivot;
// in the canvas's world, x is 0 in the middle of the screen.

#include <optional>

#include "engine/render/Text.h"
#include "engine/scene/Scene.h"

class DrawList;

class Element : public Component {
public:
    static void Describe(Class<Element>& c);

    // Anchors: a point of the parent's rectangle (min = max), or two between which it is stretched.
    Vector2 AnchorMin() const { return anchorMin; }
    Vector2 AnchorMax() const { return anchorMax; }
    void SetAnchors(Vector2 min, Vector2 max);
    void SetAnchor(Vector2 point) { SetAnchors(point, point); }
    Vector2 Pivot() const { return pivot; }
    void SetPivot(Vector2 newPivot);
    Vector2 AnchoredPosition() const { return position; }  // from the anchor to the pivot
    void SetAnchoredPosition(Vector2 newPosition);
    Vector2 SizeDelta() const { return sizeDelta; }  // the size, or what is added to the stretched one
    void SetSizeDelta(Vector2 size);
    // Distances to the stretched rectangle's corners; 0 and 0 fill the parent.
    void SetOffsets(Vector2 min, Vector2 max);

    Rect LocalRect() const;  // around the pivot; lays out what is pending first
    Vector2 Size() const { return LocalRect().Size(); }
    std::array<Vector2, 4> WorldCorners() const;  // from the bottom left, clockwise
    bool ContainsScreenPoint(Vector2 screen) const;
    Vector2 FromScreen(Vector2 screen) const;  // a screen point in this element's own space
    Vector2 ToScreen(Vector2 local) const;

    // Multiplies down through groups; 0 is not drawn.
    float EffectiveAlpha() const;
    void MarkForLayout();
    void LayOutNow();

    void OnEnable() override;
    void OnDisable() override;

private:
    friend class CanvasKeeper;
    friend class LayoutLoader;
    Vector2 anchorMin{0.5f}, anchorMax{0.5f}, pivot{0.5f}, position{0}, sizeDelta{0};
};

// Lays its children side by side or one under the other.
class LayoutGroup : public Component {
public:
    static void Describe(Class<LayoutGroup>& c);
    bool vertical = false;
    float gap = 0, pad = 0;
    TextAlign align = TextAlign::Middle;
    bool fitsContent = false;  // becomes as long as what it holds
    void OnEnable() override;
};

// Fades all that it holds, and can close it to touches.
class CanvasGroup : public Component {
public:
    static void Describe(Class<CanvasGroup>& c);
    float Alpha() const { return alpha; }
    void SetAlpha(float value) { alpha = value; }
    bool blocksTouches = true;  // false: touches pass through all in it
    bool interactable = true;   // false: its buttons don't answer

private:
    float alpha = 1;
};

// A canvas of its own: drawn and touched among all canvases by its order.
class Canvas : public Component {
public:
    static void Describe(Class<Canvas>& c);
    int Order() const { return order; }
    void SetOrder(int newOrder) { order = newOrder; }
    void OnEnable() override;
    void OnDisable() override;

private:
    int order = 0;
};

// Base of what an element shows.
class Graphic : public Component {
public:
    static void Describe(Class<Graphic>& c);
    Color Tint() const { return tint; }
    void SetTint(Color color) { tint = color; }
    void SetAlpha(float alpha) { tint.a = alpha; }
    void SetInk(std::string_view name);  // of assets/ui/inks.json
    Ref<Element> Rectangle() const { return Get<Element>(); }
    virtual void Draw(DrawList& list, const Element& element, float alpha) const = 0;

protected:
    Color tint;
};

// A piece of assets/ui/pieces: stretched by its slices, with its shadow, sinking when pressed; or any
// drawing.
class Image : public Graphic {
public:
    static void Describe(Class<Image>& c);
    const std::string& Piece() const { return piece; }
    void SetPiece(std::string name);                          // "" shows nothing
    void SetArt(std::string artPath, std::string part = "");  // "figures/RobinHood", "head"
    // A part of a drawing, placed as content wants it: offset from the middle and scale.
    void SetArt(std::string artPath, std::string part, Vector2 offset, float scale);
    float Fill() const { return fill; }
    void SetFill(float amount) { fill = amount; }  // shows so much of it from the left, 0 to 1
    Vector2 PieceSize() const;
    bool isPressed = false;
    void Draw(DrawList& list, const Element& element, float alpha) const override;

private:
    std::string piece, art, artPart;
    Vector2 artOffset{0};
    float artScale = 0, fill = 1;
};

// A text in the canvas. A key of the texts' table is shown in the player's language and follows it.
class Label : public Graphic {
public:
    static void Describe(Class<Label>& c);
    const std::string& Text() const { return text; }
    void SetText(std::string newText);  // as it stands
    void SetKey(std::string newKey, std::vector<std::string> values = {});
    TextStyle style;
    void Draw(DrawList& list, const Element& element, float alpha) const override;
    Vector2 TextSize() const;
    // How keys become texts; the localisation sets it.
    static void SetTranslator(std::function<std::string(const std::string& key)> translator);
    static void RefreshAll();

private:
    std::string text, key;
    std::vector<std::string> values;
};

// A figure, a chest, a card: a skeleton that follows its element, group and order. Its Skeleton sits on the
// same object.
class SkeletonGraphic : public Graphic {
public:
    static void Describe(Class<SkeletonGraphic>& c);
    void Draw(DrawList& list, const Element& element, float alpha) const override;
    bool ignoresGroups = false;
};

// Effects on the canvas: a pixel for each unit. Its ParticleEffect sits on the same object.
class EffectGraphic : public Graphic {
public:
    static void Describe(Class<EffectGraphic>& c);
    void Draw(DrawList& list, const Element& element, float alpha) const override;
};
