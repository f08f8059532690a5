#pragma once
// The panels that stand in for adverts, and say so. The game stands still behind a full-screen one.

#include <functional>

#include "services/ads/AdvertisingEditorSettings.h"

namespace AdvertisingEditorCanvas {
// Each answers once, whatever ends it: Success when it was watched to its end, else Skip.
using Hidden = std::function<void(AdActionResultType)>;
void ShowRewardedVideo(const Hidden& hidden);
void ShowInterstitial(const Hidden& hidden);
int ShowBanner(const std::string& placement);  // its number among the device's panels
}  // namespace AdvertisingEditorCanvas
