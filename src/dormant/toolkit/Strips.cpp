/*
 * Drives a scroll view that settles on its items, and moves an element's horizontal anchors to the
 * safe area. While autoScrolling is off, StepToItem waits until the content is slow enough and
 * picks a goal; later frames steer towards it through the velocity. A drag interrupts this, and
 * ScrollToItem sets the goal directly. Content moves against its items: an item at x = 300 is
 * reached with the content at x = -300.
 */
#include "dormant/toolkit/Strips.h"

#include "engine/host/Host.h"
#include "engine/scene/Resources.h"

REGISTER(AutoScrollRect)
REGISTER(ReverseHorizontalLayoutGroup)
REGISTER(ReverseVerticalLayoutGroup)
REGISTER(PinToSafeArea)

void AutoScrollRect::ClearItems() {
    StopMovement();
    // Otherwise StepToItem would look up the old currentIndex in the next list, where at() throws
    // if that list is shorter.
    autoScrolling = false;
    items.clear();
}

void AutoScrollRect::ScrollToItem(int index, bool immediately) {
    // Comes first, so that an index out of range throws before anything has changed.
    const Vector2 place = items.at(std::size_t(index))->AnchoredPosition();
    currentIndex = index;
    StopMovement();
    autoScrolling = !immediately;
    if (immediately) Content()->SetAnchoredPosition(-place);
}

void AutoScrollRect::ScrollToNextItem(bool immediately) {
    ScrollToItem(std::min(currentIndex + 1, int(items.size()) - 1), immediately);
}
void AutoScrollRect::ScrollToPrevItem(bool immediately) {
    ScrollToItem(std::max(currentIndex - 1, 0), immediately);
}

int AutoScrollRect::GetItemIndex(const Ref<Element>& item) const {
    auto found = std::find(items.begin(), items.end(), item);
    return found == items.end() ? -1 : int(found - items.begin());
}

int AutoScrollRect::GetNearestPositionItemIndex(float position) const {
    int nearest = -1;
    float least = INFINITE;
    for (std::size_t i = 0; i < items.size(); ++i) {
        const float distance = std::abs(items[i]->AnchoredPosition().x - position);
        // In a tie the first item wins: with items at 0 and 100, position 50 gives index 0.
        if (distance < least) nearest = int(i), least = distance;
    }
    return nearest;
}

void AutoScrollRect::DragBegan(Vector2 screen) {
    autoScrolling = false;
    ScrollView::DragBegan(screen);
}

void AutoScrollRect::DragEnded() {
    const bool wasDragging = IsDragging();
    ScrollView::DragEnded();
    if (wasDragging) OnScrollEnd();
}

void AutoScrollRect::OnFrame() {
    if (!items.empty() && Content()) StepToItem();
    ScrollView::OnFrame();
}

void AutoScrollRect::StepToItem() {
    const float now = Content()->AnchoredPosition().x;
    if (autoScrolling) {
        const float target = -items.at(std::size_t(currentIndex))->AnchoredPosition().x;
        if (std::abs(target - now) < 0.001f) {
            Content()->SetAnchoredPosition({target, 0});
            StopMovement();
            autoScrolling = false;
        } else {
            // With speed 5 and 100 units to go, this is 500 units per second, and less as the goal
            // comes closer.
            SetVelocity({(target - now) * autoScrollSpeed, 0});
        }
    } else if (!IsDragging() && std::abs(Velocity().x) * 0.01f < autoScrollSpeed) {
        // Snap to the item nearest to where the content would come to rest.
        currentIndex = GetNearestPositionItemIndex(-now - Velocity().x * decelerationRate);
        autoScrolling = true;
    }
}

// ---------------------------------------------------------------------------------------------- safe area

Rect PinToSafeArea::SafeArea() const {
    return Host::SafeArea();
}

void PinToSafeArea::OnStart() {
    if (!_rectTransform) _rectTransform = Get<Element>();
    if (SafeArea() != _lastSafeArea) ApplySafeArea();
}

void PinToSafeArea::ApplySafeArea(const Rect& area) {
    const float width = Host::ScreenSize().x, left = area.min.x / width, right = area.max.x / width;
    Vector2 min = _rectTransform->AnchorMin(), max = _rectTransform->AnchorMax();
    const bool isPinned =
        std::abs(max.x - min.x) < std::max(1e-6f * std::max(std::abs(min.x), std::abs(max.x)),
                                           8 * std::numeric_limits<float>::denorm_min());
    // Two anchors at 0 count as pinned too, thanks to the tiny lower limit of the tolerance.
    // Example: on a screen 2000 wide with a safe area from 100 to 1900, anchors 0 and 1 become
    // 0.05 and 0.95, a pinned 0 becomes 0.05, and a pinned 0.5 stays.
    if (!isPinned) {
        min.x = left;
        max.x = right;
    } else if (min.x < 0.5f) {
        min.x = max.x = left;
    } else if (max.x > 0.5f) {
        min.x = max.x = right;
    }
    _rectTransform->SetAnchors(min, max);
    _lastSafeArea = area;
}
