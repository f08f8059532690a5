#pragma once
// How the canvas is laid out, and what lies on it in which order. Only the files of this folder use it.

#include "engine/ui/Widgets.h"

class CanvasKeeper {
public:
    // --- Layout.
    // The topmost of this element and those above it whose layout is old, laid out with all below it.
    static void Settle(const Element& element);
    static void SettleAll();             // each element, once a frame
    static inline bool isAnyOld = true;  // else there is nothing to settle
    // Where its anchors are, in the parent's space.
    static Vector2 Reference(const Element& element);
    static Rect Around(const Element& element);  // the parent's rectangle, or the screen's
    static Rect OwnRect(const Element& element);

    // --- What there is to see and to touch, from back to front.
    struct Item {
        const Element* element = nullptr;
        int order = 0;
        float alpha = 1;                      // of all groups around it
        const CanvasGroup* fading = nullptr;  // the outermost half-transparent one: it fades as one picture
        Vector2 shift{0};                     // what lies on a pressed button sinks with it
        bool catches = true;                  // false: its groups let touches pass
    };
    static std::vector<Item> Gather();  // all that is on the screen
    static std::vector<Item> Gather(const SceneObject& top);
    static Ref<TouchTarget> TargetAt(const std::vector<Item>& items, Vector2 screen);
    static Ref<TouchTarget> Hovered();  // under the mouse
    static void Draw(DrawList& list, const std::vector<Item>& items, const Matrix4* view);

private:
    static void SettleBelow(const SceneObject& object);
    struct Flow {  // what a row or column says about one of its elements
        int axis;
        float length, place;  // of its pivot, from the middle of the row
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
