/*
 * Derives the working resolution from the screen's: the longer side is brought to the reference
 * width, tall screens get a further factor, and without the 4x sprites everything is halved.
 * GuiScale keeps its first result, even if the screen changes later.
 */
#include "dormant/sprites/ScreenDimensions.h"

REGISTER(Flat2DSystem)

bool Flat2DSystem::IsRetina() {
    static const bool isRetina = Instance()->assetPlatform == "4x";
    return isRetina;
}

bool ScreenDimensions::IsAndroidDeviceTall(Vector2 screen) {
    return std::min(screen.x, screen.y) * ANDROID_DOWNSCALE_RATIO <= std::max(screen.x, screen.y);
}
float ScreenDimensions::AndroidScreenMultiplier(Vector2 screen) {
    return ANDROID_REFERENCE_SCREEN.x / std::max(screen.x, screen.y) *
           (IsAndroidDeviceTall(screen) ? ANDROID_DOWNSCALE_MULTIPLIER : 1);
}

int ScreenDimensions::Scaled(float length, Vector2 screen, bool isRetina) {
    // Cuts off the fraction, then makes odd results even: the width of a 2400 x 1080 screen gives
    // 1249.6 without 4x sprites, then 1249 and finally 1250.
    const int scaled = int(length * AndroidScreenMultiplier(screen) * (isRetina ? 1 : 0.5f));
    return scaled + scaled % 2;
}
int ScreenDimensions::Width() {
    return Scaled(Host::ScreenSize().x, Host::ScreenSize(), Flat2DSystem::IsRetina());
}
int ScreenDimensions::Height() {
    return Scaled(Host::ScreenSize().y, Host::ScreenSize(), Flat2DSystem::IsRetina());
}
float ScreenDimensions::GuiScale() {
    static const float guiScale = [] {
        const Vector2 ratio = Vector2(Width(), Height()) / Host::ScreenSize();
        return ratio.y < 1 ? std::min(ratio.x, ratio.y) : std::max(ratio.x, ratio.y);
    }();
    return guiScale;
}
