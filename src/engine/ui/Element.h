#pragma once
// The canvas: rectangles in virtual pixels (1080 high), y up. The object of an element stands at the
// element's pivot. World positions on the canvas are measured from the middle of the screen.

#include "engine/render/Text.h"
#include "engine/scene/Scene.h"

class SkeletonFollower;

class Element final : public Component {
public:
    FIELDS(Element, Component, anchorMin, anchorMax, pivot, position, sizeDelta, pieceSize, names, placed)

    // The element of an object, or null.
    static Element* Of(const SceneObject& object);

    // Anchors, as fractions of the parent's rectangle: one point (min = max), or two, between which the
    // element is stretched.
    Vector2 AnchorMin() const { return anchorMin; }
    Vector2 AnchorMax() const { return anchorMax; }
    void SetAnchors(Vector2 min, Vector2 max);
    void SetAnchor(Vector2 point) { SetAnchors(point, point); }
    Vector2 Pivot() const { return pivot; }
    void SetPivot(Vector2 newPivot);
    // The offset from the anchor to the pivot. Moving the object changes it, too. In a row or column, the
    // LayoutGroup sets the position along its axis instead.
    Vector2 AnchoredPosition() const;
    void SetAnchoredPosition(Vector2 newPosition);
    // The size or, if the element is stretched between two anchors, what is added to their distance. Without
    // stretching, 0 stands for the size of its piece or, for a row or column, the length of its content.
    Vector2 SizeDelta() const;
    void SetSizeDelta(Vector2 size);
    // Distances of the bottom left and top right corners from the anchors; 0 and 0 fill the area between
    // them.
    void SetOffsets(Vector2 min, Vector2 max);

    Rect LocalRect() const;  // relative to the pivot; updates the layout first
    Vector2 Size() const { return LocalRect().Size(); }
    std::array<Vector2, 4> WorldCorners() const;  // from the bottom left, clockwise
    Matrix4 MiddleToWorld() const;
    bool ContainsScreenPoint(Vector2 screen) const;
    Vector2 FromScreen(Vector2 screen) const;  // a screen point in this element's own space
    Vector2 ToScreen(Vector2 local) const;

    void MarkForLayout();  // it is updated at the end of the frame, or earlier if needed
    void LayOutNow() const;

    // All names from the layout file, separated by spaces. The first one is also the object's name.
    const std::string& Names() const { return names; }

    void OnEnable() override;
    void OnDisable() override;

private:
    friend class CanvasKeeper;
    friend class LayoutLoader;
    friend class Image;
    friend class SkeletonFollower;
    Vector2 anchorMin{0.5f}, anchorMax{0.5f}, pivot{0.5f}, position{0}, sizeDelta{0};
    Vector2 pieceSize{0};
    std::string names;

    // Results of the last layout.
    Vector2 size{0}, placed{0};
    Referable::ObjectId laidOutIn = 0;
    bool isOutdated = true;
    Ref<SkeletonFollower> follower;
};

// Arranges its children in a row or column. Inactive children take no room, scaled ones as much as if they
// were unscaled. If the element's size along the row is 0, it becomes as long as its content.
class LayoutGroup : public Component {
public:
    FIELDS(LayoutGroup, Component, vertical, gap, pad, align, isReversed)
    bool vertical = false;
    float gap = 0, pad = 0;               // between them, and at both ends
    TextAlign align = TextAlign::Middle;  // rows only; Right: the children follow from right to left
    bool isReversed = false;              // the last child first
    void OnEnable() override;
};

// Fades its element with everything in it, and can disable touches there.
class CanvasGroup : public Component {
public:
    FIELDS(CanvasGroup, Component, alpha, blocksTouches, interactable)
    float Alpha() const { return alpha; }
    void SetAlpha(float value) { alpha = value; }
    bool blocksTouches = true;  // false: touches pass through all in it
    bool interactable = true;   // false: its buttons can't be pressed

private:
    float alpha = 1;
};

// Sets the drawing order of its element and everything in it, instead of their place in the tree. Touches
// follow the same order: the highest number is in front.
class Canvas : public Component {
public:
    FIELDS(Canvas, Component, order)
    int Order() const { return order; }
    void SetOrder(int newOrder) { order = newOrder; }

private:
    int order = 0;
};

// Draws its element, with everything in it, at an offset. Touches still hit the real place.
class DrawOffset : public Component {
public:
    FIELDS(DrawOffset, Component)
    virtual Vector2 Shift() const = 0;  // pixels of the screen
};

// Attaches its element to the skeleton of its parent. `on` names parts of art: the element moves with the one
// that the skeleton shows, and is hidden while it shows none of them.
class SkeletonFollower : public Component {
public:
    FIELDS(SkeletonFollower, Component, on)
    std::vector<std::string> on;
    bool IsShown() const { return isShown; }
    void OnEnable() override;
    void OnAfterFrame() override;

private:
    friend class CanvasKeeper;
    void Follow();
    bool isShown = false;
    Matrix4 moved{1};  // movement of that part from its rest pose, in the parent's space
};
