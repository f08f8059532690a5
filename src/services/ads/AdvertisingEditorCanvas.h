#pragma once
// The panel that stands in for a full-screen advert, and says so. The game stands still behind it.

#include <functional>

#include "services/ads/AdvertisingEditorSettings.h"

namespace AdvertisingEditorCanvas {
// Each answers once, whatever ends it: Success when it was watched to its end, else Skip.
using Hidden = std::function<void(AdActionResultType)>;
void ShowRewardedVideo(const Hidden& hidden);
void ShowInterstitial(const Hidden& hidden);
}  // namespace AdvertisingEditorCanvas
