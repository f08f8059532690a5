#pragma once
// A scroll view that snaps to its items, layout groups in reverse order, and a component that keeps elements
// within the screen's safe area.

#include "engine/ui/Widgets.h"

// A horizontal scroll view that comes to rest at the nearest item. Items are children of its content.
class AutoScrollRect : public ScrollView {
public:
    FIELDS(AutoScrollRect, ScrollView, autoScrollSpeed)
    AutoScrollRect() { isBound = false; }  // snaps to items instead of its ends
    Event<> OnScrollEnd;                   // at the end of every drag
    float autoScrollSpeed = 5;             // snapping speed: multiple of the remaining distance per second

    const std::vector<Ref<Element>>& Items() const { return items; }
    int CurrentIndex() const { return currentIndex; }
    void AddItem(const Ref<Element>& item) { items.push_back(item); }
    void ClearItems();
    // Only call these if there are items.
    void ScrollToItem(int index, bool immediately);
    void ScrollToNextItem(bool immediately);
    void ScrollToPrevItem(bool immediately);
    int GetItemIndex(const Ref<Element>& item) const;       // -1: not found
    int GetNearestPositionItemIndex(float position) const;  // -1 without items

    void OnFrame() override;
    void DragBegan(Vector2 screen) override;
    void DragEnded() override;

private:
    void StepToItem();
    std::vector<Ref<Element>> items;
    int currentIndex = 0;
    bool autoScrolling = false;
};

// The last child comes first.
class ReverseHorizontalLayoutGroup : public LayoutGroup {
public:
    FIELDS(ReverseHorizontalLayoutGroup, LayoutGroup)
    ReverseHorizontalLayoutGroup() { isReversed = true; }
};
class ReverseVerticalLayoutGroup : public LayoutGroup {
public:
    FIELDS(ReverseVerticalLayoutGroup, LayoutGroup)
    ReverseVerticalLayoutGroup() { vertical = isReversed = true; }
};

// On start, anchors the left and right sides of an element to the screen's safe area.
class PinToSafeArea : public Component {
public:
    FIELDS(PinToSafeArea, Component, _rectTransform)
    Rect SafeArea() const;
    void ApplySafeArea() { ApplySafeArea(SafeArea()); }
    void ApplySafeArea(const Rect& area);
    void OnStart() override;

private:
    Ref<Element> _rectTransform;  // null: the element on this object
    Rect _lastSafeArea;
};
