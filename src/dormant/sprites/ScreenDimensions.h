#pragma once
// The working resolution of sprites, which is derived from the resolution of the screen.

#include "engine/host/Host.h"
#include "utils/AssetBackedSingleton.h"

// Settings for all sprites.
class Flat2DSystem : public AssetBackedSingleton<Flat2DSystem> {
public:
    FIELDS(Flat2DSystem, AssetBackedSingleton<Flat2DSystem>, assetPlatform)
    static bool IsRetina();  // true if the 4x sprites are in use; fixed after the first call

private:
    std::string assetPlatform = "2x";  // "1x", "2x" or "4x"
};

namespace ScreenDimensions {
inline constexpr Vector2 ANDROID_REFERENCE_SCREEN{2272, 1280};
inline constexpr float ANDROID_DOWNSCALE_RATIO = 1.9f;       // lowest aspect ratio of a tall screen
inline constexpr float ANDROID_DOWNSCALE_MULTIPLIER = 1.1f;  // for tall screens

bool IsAndroidDeviceTall(Vector2 screen = Host::ScreenSize());
float AndroidScreenMultiplier(Vector2 screen = Host::ScreenSize());
int Width();
int Height();
float GuiScale();  // working resolution / screen resolution; computed once
// Converts a width or height of the screen to the working resolution.
int Scaled(float length, Vector2 screen, bool isRetina);
}  // namespace ScreenDimensions
