/*
 * Moves a strip so that a chosen item comes to the middle, and keeps dots and a page number in
 * step with it. Drags, taps, wheel steps and calls from code all end in ScrollTo, which sets
 * activeViewIndex, starts or skips the animation and sends OnSelect. Init must supply the items
 * first, as the indexes refer to them. CarouselView builds its dots once the strip is initialised
 * and then follows OnSelect.
 */
#include "ui/toolkit/ScrollSelectBehaviour.h"

#include "engine/input/Input.h"
#include "engine/scene/Resources.h"
#include "ui/toolkit/ScrollUtilities.h"

REGISTER(ScrollSelectBehaviour)
REGISTER(CarouselDotView)
REGISTER(CarouselView)

void ScrollSelectBehaviour::Init(std::vector<Ref<Element>> items) {
    views = std::move(items);
    activeViewIndex = 0;
    scroll->SetEnabled(detectTouches);
    // Makes PadEnds fit the new items even if the window has kept its width. On the first Init,
    // isInitialised is still false there, so it pads without scrolling.
    lastViewWidth = 0;
    PadEnds();
    isInitialised = true;
    OnInit();
}

// Pads the strip, so that its first and last item can reach the middle. Repeated when the window changes its
// size.
void ScrollSelectBehaviour::PadEnds() {
    // In the content's own units: a viewport of 1000 is 2000 wide for content scaled by 0.5.
    const float width = scroll->Viewport()->Size().x / scroll->Content()->Object().LocalScale().x;
    const Ref<LayoutGroup> row = scroll->Content()->Get<LayoutGroup>();
    if (std::exchange(lastViewWidth, width) == width || !row || views.empty()) return;
    // In a width of 1000, an item 600 wide needs 200 on either side. The last item's size stands
    // for all.
    row->pad = std::max(0.f, (width - views.back()->Size().x) / 2);
    scroll->Content()->MarkForLayout();
    // While the strip scrolls, restart the animation instead of jumping: a handler may wait for OnScrollEnd.
    const bool isMoving = scrolling.IsPlaying();
    if (isInitialised) ScrollTo(activeViewIndex, !isMoving, !isMoving);
}

void ScrollSelectBehaviour::OnEnable() {
    // Otherwise the animation would go on setting the position against the finger.
    Subscribe(scroll->OnDragBegin, [this] { scrolling.Kill(); });
    Subscribe(scroll->OnDragEnd, [this] { SnapAfterDrag(); });
    Subscribe(scroll->OnTap, [this](Vector2 screen) { ScrollTowards(screen); });
}

void ScrollSelectBehaviour::OnFrame() {
    // Cheap in each frame, as it returns at once while the width is unchanged.
    if (isInitialised) PadEnds();
    if (Input::WasPointerPressed()) tapPos = Input::PointerPosition();
    const int turned = int(Input::WasKeyPressed("WheelDown")) - int(Input::WasKeyPressed("WheelUp"));
    // One swipe on a touchpad sends many wheel steps, but should turn only one page.
    const bool isTurning = type == ScrollType::swipe && scrolling.IsPlaying();
    if (turned != 0 && !isTurning && !views.empty() && IsUncovered()) ScrollBy(turned);
}

// True if nothing covers the middle of the strip.
bool ScrollSelectBehaviour::IsUncovered() const {
    const Ref<Element> view = scroll->Viewport();
    const Ref<TouchTarget> target = Ui::TargetAt(view->ToScreen(view->LocalRect().Center()));
    return scroll->IsRunning() && target && target->Object().GetAbove<ScrollView>() == scroll;
}

void ScrollSelectBehaviour::SetActive(bool value) {
    SetEnabled(value);
    scroll->SetEnabled(value && detectTouches);
}

void ScrollSelectBehaviour::SetLocked(bool isLocked) {
    // Unlocking doesn't turn on a scroll view that is off for another reason.
    scroll->SetEnabled(!isLocked && IsEnabled() && detectTouches);
}

void ScrollSelectBehaviour::SnapAfterDrag() {
    if (!detectTouches || views.empty()) return;
    const Vector2 way = Input::PointerPosition() - tapPos;
    if (type == ScrollType::scrollToCenterView) {
        if (std::abs(scroll->horizontal ? way.x : way.y) > SCROLL_OFFSET) SnapToClosest();
        return;
    }
    // A drag of 200 pixels to the right goes to the item before. One of 150 or less gives 0, which
    // brings the current item back to the middle.
    ScrollBy(std::abs(way.x) <= swipeMinLenght ? 0 : way.x > 0 ? -1 : 1);
}

// A tap on the item that is partly visible at the side scrolls to it, even while the strip moves.
void ScrollSelectBehaviour::ScrollTowards(Vector2 screen) {
    if (!detectTouches || type != ScrollType::swipe) return;
    const Ref<Element> view = scroll->Viewport();
    const float aside = view->FromScreen(screen).x - view->LocalRect().Center().x;
    const int way = aside > 0 ? 1 : -1, next = activeViewIndex + way;
    if (next < 0 || next >= ItemsCount()) return;
    auto place = [this](int index) { return views[std::size_t(index)]->Object().Position().x; };
    const float apart = std::abs(place(next) - place(activeViewIndex));
    // With items 600 wide and 700 apart, the neighbour begins 700 - 300 = 400 from the middle: a
    // tap at 450 scrolls, one at 380 doesn't.
    if (std::abs(aside) > apart - views[std::size_t(next)]->Size().x / 2) ScrollBy(way);
}

void ScrollSelectBehaviour::ScrollBy(int items) {
    const int first = hasHiddenFirstView ? 1 : 0, last = ItemsCount() - 1;
    // The inner max keeps the bounds in order, as clamp requires. With a hidden first view as the
    // only item, both become 1, and ScrollTo ignores that index.
    ScrollTo(std::clamp(activeViewIndex + items, first, std::max(first, last)));
}

int ScrollSelectBehaviour::GetClosetsView() const {
    // Remains the answer if no item is active in the scene. At equal distances the lower index
    // wins.
    int closest = activeViewIndex;
    float least = INFINITE;
    for (int i = 0; i < ItemsCount(); ++i) {
        const Ref<Element>& view = views[std::size_t(i)];
        const float distance = std::abs(view->Object().Position().x);  // the canvas's middle is at 0
        if (view->Object().IsActive() && distance < least) closest = i, least = distance;
    }
    return closest;
}

void ScrollSelectBehaviour::SnapToClosest() {
    ScrollTo(GetClosetsView());
}

void ScrollSelectBehaviour::ScrollTo(int index, bool instant, bool noEvents) {
    if (index < 0 || index >= ItemsCount()) return;
    // Sent even with noEvents, and while ActiveViewIndex still gives the old item.
    if (index != activeViewIndex) OnScrollToNewPosition();
    // Set before the movement ends, so that a further step counts from the item being scrolled to.
    activeViewIndex = index;
    const int axis =
        scroll->horizontal ? ScrollToItemInScrollRect::HORIZONTAL : ScrollToItemInScrollRect::VERTICAL;
    const Ref<Element>& view = views[std::size_t(index)];
    auto moveTo = [this, axis](float place) {
        Vector2 position = scroll->NormalizedPosition();
        position[axis] = place;
        scroll->SetNormalizedPosition(position);
    };
    // Both movements must end before the target is measured, since it is worked out from the
    // current position.
    scrolling.Kill();
    scroll->StopMovement();
    const float target = ScrollToItemInScrollRect::GetNormalizedPosition(*scroll, *view, axis);
    if (instant)
        moveTo(target);
    else
        scrolling =
            Tween::To<float>(this, scrollToDuration, moveTo, scroll->NormalizedPosition()[axis], target)
                .RealTime()
                .OnComplete([this, noEvents] {
                    if (!noEvents) OnScrollEnd();
                });
    // Sent at the start of an animation, not at its end. OnScrollEnd comes from the animation, so
    // an instant move doesn't send it.
    if (!noEvents) OnSelect(index);
}

// ------------------------------------------------------------------------------------------------ the dots

void CarouselView::OnEnable() {
    // If the strip was initialised earlier, its OnInit has already passed and waiting for it would
    // leave the dots unmade.
    if (scroll->IsInitialised())
        Init();
    else
        Subscribe(scroll->OnInit, [this] { Init(); });
    Subscribe(scroll->OnSelect, [this](int index) { OnSelect(index); });
}

void CarouselView::Init() {
    // OnEnable can run again, and the dots must not be added twice.
    if (std::exchange(isInitialized, true)) return;
    // Without dots, OnSelect rejects every index, so UpdateView never reads the empty list.
    if (scroll->ItemsCount() < 2) return pageText->SetEnabled(false);
    for (int i = 0; i < scroll->ItemsCount(); ++i)
        dots.push_back(Scene::Instantiate(&dotBlueprint->Object(), dotsContainer)->Get<CarouselDotView>());
    UpdateView();
}

void CarouselView::UpdateView() {
    dots[std::size_t(currentPage)]->SetFilled(true);
    pageText->SetText(Format("{}/{}", currentPage + 1, dots.size()));
}

void CarouselView::OnSelect(int index) {
    if (index < 0 || index >= int(dots.size())) return;
    // Must come before currentPage changes, or the old dot would stay filled.
    dots[std::size_t(currentPage)]->SetFilled(false);
    currentPage = index;
    UpdateView();
}
