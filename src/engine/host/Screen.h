#pragma once
// The virtual screen, in whose pixels the interface is laid out, and its place in the window.

#include "engine/core/Math.h"

namespace Host {

inline constexpr float SCREEN_HEIGHT = 1080, SMALLEST_WIDTH = 1920, LARGEST_WIDTH = 2520;

// In virtual pixels: 1080 high, and 1920 to 2520 wide, depending on the window's aspect ratio.
Vector2 ScreenSize();
Rect SafeArea();
// The area of a window (in real pixels) that shows the virtual screen. Windows narrower than 16:9 or wider
// than 21:9 get black bars. If these would be very thin, the view is enlarged instead and slightly cropped.
Rect ViewportArea(Vector2 windowSize);

Vector2 WindowSize();  // in real pixels
void SetWindowSize(Vector2 size);

}  // namespace Host
