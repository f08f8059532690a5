/*
 * Derives the virtual screen from the stored window size, clamping its width, and fits it centred
 * into a given area.
 */
#include "engine/host/Screen.h"

static Vector2 windowSize{Host::SMALLEST_WIDTH, Host::SCREEN_HEIGHT};

Vector2 Host::WindowSize() {
    return windowSize;
}
void Host::SetWindowSize(Vector2 size) {
    windowSize = size;
}

Vector2 Host::ScreenSize() {
    const float width = SCREEN_HEIGHT * windowSize.x / windowSize.y;
    return {std::clamp(width, SMALLEST_WIDTH, LARGEST_WIDTH), SCREEN_HEIGHT};
}
Rect Host::SafeArea() {
    return {Vector2(0), ScreenSize()};
}

Rect Host::ViewportArea(Vector2 size) {
    constexpr float MAX_ENLARGEMENT = 1.03f;  // enlarge the view by up to 3 % to avoid thin black bars
    // `whole` shows everything, `filled` leaves no bars: a 1920x1200 window gives 1 and 1.11, too
    // far apart, so bars of 60 pixels stay.
    const Vector2 screen = ScreenSize(), scales = size / screen;
    const float whole = std::min(scales.x, scales.y), filled = std::max(scales.x, scales.y);
    return Rect::Around(size * 0.5f,
                        glm::round(screen * (filled < whole * MAX_ENLARGEMENT ? filled : whole)));
}
