/*
 * Scales the screen so that its longer side comes to 2272, a tenth more on long screens, and half
 * of that without retina. Both the retina answer and GuiScale are kept from their first call, so
 * later changes don't reach them.
 */
#include "asleep/kit/ScreenDimensions.h"

#include "engine/host/Host.h"

REGISTER(Flat2DSystem)

bool Flat2DSystem::IsRetina() {
    static const bool isRetina = Instance()->assetPlatform == "4x";
    return isRetina;
}

static float Multiplier(Vector2 screen) {
    constexpr float LENGTH = 2272, TALL = 1.9f, FOR_TALL = 1.1f;
    const float longer = std::max(screen.x, screen.y), shorter = std::min(screen.x, screen.y);
    // 2000 by 1000 counts as long, since 1900 <= 2000: 1.136 * 1.1.
    return LENGTH / longer * (shorter * TALL <= longer ? FOR_TALL : 1);
}

int ScreenDimensions::Scaled(float length, Vector2 screen, bool isRetina) {
    const int scaled = int(length * Multiplier(screen) * (isRetina ? 1 : 0.5f));
    // Makes odd lengths even: 1249 becomes 1250.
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
