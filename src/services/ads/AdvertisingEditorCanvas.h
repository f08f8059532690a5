#pragma once
// The panel that stands in for a full-screen advert, and says so. The game stands still behind it.

#include <functional>

namespace AdvertisingEditorCanvas {
// Counts down, then waits for the player. Answers whether it was watched to its end: once, whatever ends it.
void ShowRewardedVideo(const std::function<void(bool isWatched)>& hidden);
}  // namespace AdvertisingEditorCanvas
