#pragma once
// Scrolling to an element.

#include "engine/ui/Widgets.h"

namespace ScrollToItemInScrollRect {
inline constexpr int HORIZONTAL = 0, VERTICAL = 1;
// Around an element, in the space of another.
Rect TransformBoundsTo(const Ref<Element>& source, const Element& target);
// A distance as a change of the scroll view's normalised position; 0 when there is nothing to scroll.
float NormalizeScrollDistance(const ScrollView& scrollRect, int axis, float distance);
// The normalised position with the target in the middle of the view.
float GetNormalizedPosition(const ScrollView& scrollRect, const Element& target, int axis);
void ScrollToCenter(ScrollView& scrollRect, const Element& target, int axis = VERTICAL);
}  // namespace ScrollToItemInScrollRect
