#pragma once
// Standard events of things that this game counts in its own way, or doesn't have.

#include "engine/core/Enum.h"
#include "services/ads/AdvertisingEditorSettings.h"

ENUM(UnlockType, Free = 0, Ads = 2, Progress = 3, Roulette = 4, DailyGift = 5, Other = 6)

namespace CommonEvents {
void SendMatchesCount(int levelNumber);  // at some counts, up to 200
void SendUnlockContent(int levelNumber, UnlockType unlockType, const std::string& contentCategory,
                       const std::string& contentName);
void SendEarnedSoftCurrency(int amount);  // when the sum of all passes another thousand
void SendSpentSoftCurrency(int amount);
void SendSkinUnlocking();
void SendMiniGameUnlock();
void SendAdShowOptimizationEvent(AdModule adModule);  // for the first advert, and every fifth
}  // namespace CommonEvents
