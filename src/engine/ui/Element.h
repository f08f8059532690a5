#pragma once
// The canvas: rectangles in virtual pixels (1080 high), y up. The object of an element stands at its pivot;
// in the canvas's world, 0,0 is the middle of the screen.

#include "engine/render/Text.h"
#include "engine/scene/Scene.h"

class SkeletonSeat;

class Element final : public Component {
public:
    FIELDS(Element, Component, anchorMin, anchorMax, pivot, position, sizeDelta, pieceSize, names, placed)

    // The element of an object, or null.
    static Element* Of(const SceneObject& object);

    // Anchors: a point of the parent's rectangle (min = max), or two between which it is stretched.
    Vector2 AnchorMin() const { return anchorMin; }
    Vector2 AnchorMax() const { return anchorMax; }
    void SetAnchors(Vector2 min, Vector2 max);
    void SetAnchor(Vector2 point) { SetAnchors(point, point); }
    Vector2 Pivot() const { return pivot; }
    void SetPivot(Vector2 newPivot);
    // From the anchor to the pivot. Who moves the object itself changes it too. Along a row or column, the
    // place is that one's to give.
    Vector2 AnchoredPosition() const;
    void SetAnchoredPosition(Vector2 newPosition);
    // The size, or what is added to the stretched one. Where 0 was given, it is that of its piece.
    Vector2 SizeDelta() const;
    void SetSizeDelta(Vector2 size);
    // Distances to the stretched rectangle's corners; 0 and 0 fill the parent.
    void SetOffsets(Vector2 min, Vector2 max);

    Rect LocalRect() const;  // around the pivot; lays out what is pending first
    Vector2 Size() const { return LocalRect().Size(); }
    std::array<Vector2, 4> WorldCorners() const;  // from the bottom left, clockwise
    Matrix4 MiddleToWorld() const;
    bool ContainsScreenPoint(Vector2 screen) const;
    Vector2 FromScreen(Vector2 screen) const;  // a screen point in this element's own space
    Vector2 ToScreen(Vector2 local) const;

    void MarkForLayout();  // done at the end of the frame, or as soon as somebody asks
    void LayOutNow() const;

    // All names that the layout gave it, parted by spaces; its object has the first.
    const std::string& Names() const { return names; }

    void OnEnable() override;
    void OnDisable() override;

private:
    friend class CanvasKeeper;
    friend class LayoutLoader;
    friend class Image;
    friend class SkeletonSeat;
    Vector2 anchorMin{0.5f}, anchorMax{0.5f}, pivot{0.5f}, position{0}, sizeDelta{0};
    Vector2 pieceSize{0};
    std::string names;

    // As it was laid out last.
    Vector2 size{0}, placed{0};
    Referable::Life laidOutIn = 0;
    bool isOld = true;
    Ref<SkeletonSeat> seat;
};

// Lays its children side by side or one under the other. Those that are off leave no hole; scaled ones take
// the room that they would take unscaled. With size 0 along it, its element becomes as long as what it holds.
class LayoutGroup : public Component {
public:
    FIELDS(LayoutGroup, Component, vertical, gap, pad, align, isReversed)
    bool vertical = false;
    float gap = 0, pad = 0;               // between them, and at both ends
    TextAlign align = TextAlign::Middle;  // where a row begins; Right runs leftwards
    bool isReversed = false;              // the last child first
    void OnEnable() override;
};

// Fades all that it holds, and can close it to touches.
class CanvasGroup : public Component {
public:
    FIELDS(CanvasGroup, Component, alpha, blocksTouches, interactable)
    float Alpha() const { return alpha; }
    void SetAlpha(float value) { alpha = value; }
    bool blocksTouches = true;  // false: touches pass through all in it
    bool interactable = true;   // false: its buttons don't answer

private:
    float alpha = 1;
};

// A canvas of its own: drawn and touched among all canvases by its order, whatever it hangs in.
class Canvas : public Component {
public:
    FIELDS(Canvas, Component, order)
    int Order() const { return order; }
    void SetOrder(int newOrder) { order = newOrder; }

private:
    int order = 0;
};

// Draws its element and all in it a little beside its place, where touches still find it.
class DrawnAside : public Component {
public:
    FIELDS(DrawnAside, Component)
    virtual Vector2 Shift() const = 0;  // pixels of the screen
};

// Keeps its element on one of these pieces of art of the skeleton that the element above it shows. While none
// of them is shown, neither is the element.
class SkeletonSeat : public Component {
public:
    FIELDS(SkeletonSeat, Component, on)
    std::vector<std::string> on;
    bool IsShown() const { return isShown; }
    void OnEnable() override;
    void OnAfterFrame() override;

private:
    friend class CanvasKeeper;
    void Follow();
    bool isShown = false;
    Matrix4 moved{1};  // from where that piece is at rest, in the space of the element above
};
