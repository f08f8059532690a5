#pragma once
// The virtual screen, in whose units the interface is laid out, and where a window shows it.

#include "engine/core/Math.h"

namespace Host {

inline constexpr float SCREEN_HEIGHT = 1080, SMALLEST_WIDTH = 1920, LARGEST_WIDTH = 2520;

// 1080 high, as wide as the window's aspect says: 1920 to 2520.
Vector2 ScreenSize();
Rect SafeArea();
// Where it is shown in a window of that size (real pixels). Windows narrower than 16:9 or wider than 21:9
// have bars beside it; where those would be slivers, the picture fills the window, and a little of it is cut.
Rect PictureArea(Vector2 windowSize);

Vector2 WindowSize();  // in real pixels
void SetWindowSize(Vector2 size);

}  // namespace Host
