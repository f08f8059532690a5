/*
 * Converts screen lengths to pixel sizes that suit the reference screen and the asset resolution.
 * Tall screens get an extra factor, and the longer side sets the scale, so portrait and landscape
 * give the same multiplier.
 */
#include "ui/toolkit/ScreenDimensions.h"

#include "engine/host/Host.h"

REGISTER(Flat2DSystem)

bool Flat2DSystem::IsRetina() {
    // Worked out at the first call and kept from then on.
    static const bool isRetina = Instance()->assetPlatform == "4x";
    return isRetina;
}

static bool IsTall(Vector2 screen) {
    using namespace ScreenDimensions;
    return std::min(screen.x, screen.y) * ANDROID_DOWNSCALE_RATIO <= std::max(screen.x, screen.y);
}

static float Multiplier(Vector2 screen) {
    using namespace ScreenDimensions;
    return ANDROID_REFERENCE_SCREEN.x / std::max(screen.x, screen.y) *
           (IsTall(screen) ? ANDROID_DOWNSCALE_MULTIPLIER : 1);
}

bool ScreenDimensions::IsAndroidDeviceTall() {
    return IsTall(Host::ScreenSize());
}
float ScreenDimensions::AndroidScreenMultiplier() {
    return Multiplier(Host::ScreenSize());
}

int ScreenDimensions::Scaled(float length, Vector2 screen, bool isRetina) {
    const int scaled = int(length * Multiplier(screen) * (isRetina ? 1 : 0.5f));
    // Makes the size even: 101.7 is cut to 101 and becomes 102, while 100 stays.
    return scaled + scaled % 2;
}
int ScreenDimensions::Width() {
    return Scaled(Host::ScreenSize().x, Host::ScreenSize(), Flat2DSystem::IsRetina());
}
int ScreenDimensions::Height() {
    return Scaled(Host::ScreenSize().y, Host::ScreenSize(), Flat2DSystem::IsRetina());
}
