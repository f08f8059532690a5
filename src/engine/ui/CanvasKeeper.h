#pragma once
// The canvas's layout, drawing order and hit testing. Used only by the files in this folder.

#include "engine/ui/Widgets.h"

class CanvasKeeper {
public:
    // --- Layout.
    // Updates the layout of this element if needed, beginning with the topmost outdated parent: each layout
    // depends on that of the parent.
    static void UpdateLayout(const Element& element);
    // Updates all outdated layouts, once per frame.
    static void UpdateAllLayouts();
    static inline bool isAnyOutdated = true;
    // The point from which the element's position is measured, in the parent's space.
    static Vector2 AnchorPoint(const Element& element);
    static Rect Around(const Element& element);  // the parent's rectangle, or the screen's
    static Rect OwnRect(const Element& element);

    // --- Elements in drawing order, from back to front, for drawing and hit testing.
    struct Item {
        const Element* element = nullptr;
        int order = 0;
        float alpha = 1;                      // of all groups around it, multiplied
        const CanvasGroup* fading = nullptr;  // the outermost half-transparent group, which fades as a whole
        Vector2 shift{0};                     // how far from its place it is drawn, e.g. on a pressed button
        bool catchesTouches = true;           // false: its groups let touches pass
    };
    static std::vector<Item> Gather();  // all that is on the screen
    static std::vector<Item> Gather(const SceneObject& top);
    static Ref<TouchTarget> TargetAt(const std::vector<Item>& items, Vector2 screen);
    static Ref<TouchTarget> Hovered();  // under the mouse
    static void Draw(DrawList& list, const std::vector<Item>& items, const Matrix4* view);

private:
    static void UpdateLayoutsBelow(const SceneObject& object);
    struct Flow {  // what a row or column sets for one of its elements
        int axis;
        float length, place;  // place: position of the pivot, from the middle of the row
    };
    static void LayOut(const SceneObject& object);
    static void LayOut(Element& element, const Flow* flow);
    static void Arrange(const SceneObject& object, const LayoutGroup& group);
    static float Length(const Element& element, int axis, float around);
    static float LengthInGroup(const Element& element, int axis);
    static float ContentLength(const SceneObject& object, const LayoutGroup& group);
    static void Gather(const SceneObject& object, Item around, std::vector<Item>& items);
    static std::vector<Item> InOrder(std::vector<Item> items);
};
