#pragma once
// How large a launcher shows a picture while the game starts, so that the game can go on with it.

#include <algorithm>

#include "engine/core/Math.h"

namespace SplashHelperUtility {
// Fit shrinks what is larger than the screen, Inside touches its edges, Fill covers all of it.
enum class Mode { Fit = 0, Inside = 1, Fill = 2 };

inline Vector2 CalculateSplashSize(Mode mode, Vector2 picture, Vector2 screen) {
    const Vector2 share = picture / screen;
    const float larger = std::max(share.x, share.y);
    return picture / (mode == Mode::Fill     ? std::min(share.x, share.y)
                      : mode == Mode::Inside ? larger
                                             : std::max(larger, 1.f));
}
}  // namespace SplashHelperUtility
