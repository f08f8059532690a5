#pragma once
// Size at which a launcher shows the splash image, so that the game can continue with the same image.

#include <algorithm>

#include "engine/core/Math.h"

namespace SplashHelperUtility {
// Fit: only shrinks images that are larger than the screen. Inside: the largest size that fits into the
// screen. Fill: covers the screen.
enum class Mode { Fit = 0, Inside = 1, Fill = 2 };

inline Vector2 CalculateSplashSize(Mode mode, Vector2 picture, Vector2 screen) {
    const Vector2 share = picture / screen;
    const float larger = std::max(share.x, share.y);
    return picture / (mode == Mode::Fill     ? std::min(share.x, share.y)
                      : mode == Mode::Inside ? larger
                                             : std::max(larger, 1.f));
}
}  // namespace SplashHelperUtility
