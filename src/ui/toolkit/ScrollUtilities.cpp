/*
 * Works out the normalized scroll position that brings an element to the middle of the viewport.
 * Element bounds are first converted to the viewport's space, so that differently scaled or nested
 * elements can be compared.
 */
#include "ui/toolkit/ScrollUtilities.h"

Rect ScrollToItemInScrollRect::TransformBoundsTo(const Ref<Element>& source, const Element& target) {
    if (!source) return {};
    Rect bounds = Rect::Nothing();
    for (Vector2 corner : source->WorldCorners()) bounds.Add(Flat(target.Object().PointToLocal({corner, 0})));
    return bounds;
}

float ScrollToItemInScrollRect::NormalizeScrollDistance(const ScrollView& scrollRect, int axis,
                                                        float distance) {
    const Element& view = *scrollRect.Viewport();
    const Vector2 hidden = TransformBoundsTo(scrollRect.Content(), view).Size() - view.Size();
    // With content of 3000 in a view of 1000, 2000 is hidden, so a distance of 500 gives 0.25.
    // Content that fits gives 0, which also avoids dividing by zero.
    return hidden[axis] > 0 ? distance / hidden[axis] : 0;
}

float ScrollToItemInScrollRect::GetNormalizedPosition(const ScrollView& scrollRect, const Element& target,
                                                      int axis) {
    const Element& view = *scrollRect.Viewport();
    const Vector2 away =
        view.LocalRect().Center() - TransformBoundsTo(const_cast<Element*>(&target), view).Center();
    const float now = scrollRect.NormalizedPosition()[axis];
    // An item 500 right of the middle gives away = -500, so 0.5 becomes 0.75. Items near an end
    // are limited to 0 or 1.
    return std::clamp(now - NormalizeScrollDistance(scrollRect, axis, away[axis]), 0.f, 1.f);
}

void ScrollToItemInScrollRect::ScrollToCenter(ScrollView& scrollRect, const Element& target, int axis) {
    Vector2 position = scrollRect.NormalizedPosition();
    position[axis] = GetNormalizedPosition(scrollRect, target, axis);
    scrollRect.SetNormalizedPosition(position);
}
