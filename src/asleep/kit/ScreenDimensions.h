#pragma once
// The working resolution of the sprite kit, from that of the screen.

#include "engine/host/Host.h"
#include "utils/AssetBackedSingleton.h"

// Settings of the sprite kit.
class Flat2DSystem : public AssetBackedSingleton<Flat2DSystem> {
public:
    FIELDS(Flat2DSystem, AssetBackedSingleton<Flat2DSystem>, assetPlatform)
    static bool IsRetina();  // whether the large sprites are in use; decided once a run

private:
    std::string assetPlatform = "2x";  // "1x", "2x" or "4x"
};

namespace ScreenDimensions {
inline constexpr Vector2 ANDROID_REFERENCE_SCREEN{2272, 1280};
inline constexpr float ANDROID_DOWNSCALE_RATIO = 1.9f;       // from which on a screen is tall
inline constexpr float ANDROID_DOWNSCALE_MULTIPLIER = 1.1f;  // for those

bool IsAndroidDeviceTall(Vector2 screen = Host::ScreenSize());
float AndroidScreenMultiplier(Vector2 screen = Host::ScreenSize());
int Width();
int Height();
float GuiScale();  // of both, to the screen; computed once
// The same for a screen of that size.
int Scaled(float length, Vector2 screen, bool isRetina);
}  // namespace ScreenDimensions
