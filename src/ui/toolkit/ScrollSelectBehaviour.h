#pragma once
// A strip of equal items that always comes to rest with one of them in the middle: the selected one.
// CarouselView adds dots and a page number.

#include "engine/tween/Tween.h"
#include "ui/BaseScreenView.h"

ENUM(ScrollType, scrollToCenterView = 0,  // to the nearest item after a drag
     swipe = 1)                           // one item further with each swipe

class ScrollSelectBehaviour : public BaseScreenView {
public:
    FIELDS(ScrollSelectBehaviour, BaseScreenView, scroll, type, detectTouches, hasHiddenFirstView,
           scrollToDuration, swipeMinLenght)
    Event<int> OnSelect;  // also if the same item is selected again
    Event<> OnInit, OnScrollEnd;
    Event<> OnScrollToNewPosition;  // when it begins to scroll to another item

    // The items must be children of the scroll view's content, or lie inside them.
    void Init(std::vector<Ref<Element>> items);
    void ScrollTo(int index, bool instant = false, bool noEvents = false);
    void SnapToClosest();
    void SetActive(bool value);     // whether the player can move it
    void SetLocked(bool isLocked);  // blocks scrolling while the player looks at an item

    bool IsInitialised() const { return isInitialised; }
    int ItemsCount() const { return int(views.size()); }
    int ActiveViewIndex() const { return activeViewIndex; }

    void OnEnable() override;
    void OnFrame() override;

private:
    static constexpr float SCROLL_OFFSET = 20;  // pixels; shorter drags are ignored
    void PadEnds();
    int GetClosetsView() const;
    void SnapAfterDrag();
    void ScrollBy(int items);  // stops at the first and the last item
    void ScrollTowards(Vector2 screen);
    bool IsUncovered() const;

    Ref<ScrollView> scroll;
    ScrollType type = ScrollType::scrollToCenterView;
    bool detectTouches = true, hasHiddenFirstView = false;
    float scrollToDuration = 0.5f, swipeMinLenght = 150;  // seconds, pixels

    std::vector<Ref<Element>> views;
    int activeViewIndex = 0;
    bool isInitialised = false;
    float lastViewWidth = 0;  // width of the viewport when the strip was last fitted to it
    Vector2 tapPos{0};
    TweenHandle scrolling;
};

class CarouselDotView : public Component {
public:
    FIELDS(CarouselDotView, Component, fill)
    void SetFilled(bool value) { fill->SetActive(value); }

private:
    Ref<SceneObject> fill;
};

class CarouselView : public BaseScreenView {
public:
    FIELDS(CarouselView, BaseScreenView, scroll, dotBlueprint, dotsContainer, pageText)
    void OnEnable() override;

private:
    void Init();
    void UpdateView();
    void OnSelect(int index);

    Ref<ScrollSelectBehaviour> scroll;
    Ref<CarouselDotView> dotBlueprint;
    Ref<SceneObject> dotsContainer;
    Ref<Label> pageText;  // "2/5"
    std::vector<Ref<CarouselDotView>> dots;
    int currentPage = 0;
    bool isInitialized = false;
};
