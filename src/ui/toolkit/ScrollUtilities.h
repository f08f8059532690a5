#pragma once
// Scrolling to an element.

#include "engine/ui/Widgets.h"

namespace ScrollToItemInScrollRect {
inline constexpr int HORIZONTAL = 0, VERTICAL = 1;
// Bounding box of `source` in the local space of `target`.
Rect TransformBoundsTo(const Ref<Element>& source, const Element& target);
// Converts a distance into a change of the normalised scroll position; 0 if there is nothing to scroll.
float NormalizeScrollDistance(const ScrollView& scrollRect, int axis, float distance);
// Returns the normalised scroll position that puts the target in the middle of the view.
float GetNormalizedPosition(const ScrollView& scrollRect, const Element& target, int axis);
void ScrollToCenter(ScrollView& scrollRect, const Element& target, int axis = VERTICAL);
}  // namespace ScrollToItemInScrollRect
