#pragma once
// Common analytics events about the player's progress. The game doesn't send them: it has its own, or lacks
// the feature.

#include "engine/core/Enum.h"
#include "services/ads/AdvertisingEditorSettings.h"

ENUM(UnlockType, Free = 0, Ads = 2, Progress = 3, Roulette = 4, DailyGift = 5, Other = 6)

namespace CommonEvents {
void SendMatchesCount(int levelNumber);  // sent at certain counts, up to 200
void SendUnlockContent(int levelNumber, UnlockType unlockType, const std::string& contentCategory,
                       const std::string& contentName);
void SendEarnedSoftCurrency(int amount);  // sent whenever the total passes another 1000
void SendSpentSoftCurrency(int amount);
void SendSkinUnlocking();
void SendMiniGameUnlock();
void SendAdShowOptimizationEvent(AdModule adModule);  // sent for the first ad and every fifth one
}  // namespace CommonEvents
