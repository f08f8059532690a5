#pragma once
// A strip that comes to rest at its items, rows that run backwards, and what keeps clear of the screen's
// notches.

#include "engine/ui/Widgets.h"

// Comes to rest with the nearest of its items in place. Items are children of the content.
class AutoScrollRect : public ScrollView {
public:
    FIELDS(AutoScrollRect, ScrollView, autoScrollSpeed)
    AutoScrollRect() { isBound = false; }  // the items say where it rests
    Event<> OnScrollEnd;                   // at the end of every drag
    float autoScrollSpeed = 5;             // a second; how eagerly it comes to rest

    const std::vector<Ref<Element>>& Items() const { return items; }
    int CurrentIndex() const { return currentIndex; }
    void AddItem(const Ref<Element>& item) { items.push_back(item); }
    void ClearItems();
    // There must be items.
    void ScrollToItem(int index, bool immediately);
    void ScrollToNextItem(bool immediately);
    void ScrollToPrevItem(bool immediately);
    int GetItemIndex(const Ref<Element>& item) const;       // -1: none of them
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

// Pins its sides to the safe area when it starts.
class PinToSafeArea : public Component {
public:
    FIELDS(PinToSafeArea, Component, _rectTransform)
    Rect SafeArea() const;
    void ApplySafeArea() { ApplySafeArea(SafeArea()); }
    void ApplySafeArea(const Rect& area);
    void OnStart() override;

private:
    Ref<Element> _rectTransform;  // its own when there is none
    Rect _lastSafeArea;
};
