#pragma once
// Placeholder ads: panels that tell the player that they aren't real ads. Full-screen ones pause the game.

#include <functional>

#include "services/ads/AdvertisingEditorSettings.h"

namespace AdvertisingEditorCanvas {
// Called once, however the ad is closed: with Success if it was watched to its end, else with Skip.
using Hidden = std::function<void(AdActionResultType)>;
void ShowRewardedVideo(const Hidden& hidden);
void ShowInterstitial(const Hidden& hidden);
int ShowBanner(const std::string& placement);  // returns its number, for Overlay::Close
}  // namespace AdvertisingEditorCanvas
