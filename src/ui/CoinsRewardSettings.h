/*
 * Holds the timing and easing of two animations, the coins' flight and the counter's text, as
 * values that callers can only read. ScreenManager::CoinsRewardSettings hands out the asset.
 */
#pragma once
// How coins fly from a reward to the coin counter.

#include "engine/core/Ease.h"
#include "engine/scene/Resources.h"

class CoinsRewardSettings : public SettingsAsset {
public:
    FIELDS(CoinsRewardSettings, SettingsAsset, coinsMoveDuration, delayBeforeDisablingCoinsOnReachEnd,
           coinsMoveEase, coinsTextUpdateDuration, delayBeforeCoinsTextUpdateStart, coinsTextUpdateEase)
    float CoinsMoveDuration() const { return coinsMoveDuration; }
    float DelayBeforeDisablingCoinsOnReachEnd() const { return delayBeforeDisablingCoinsOnReachEnd; }
    Ease CoinsMoveEase() const { return coinsMoveEase; }
    float CoinsTextUpdateDuration() const { return coinsTextUpdateDuration; }
    float DelayBeforeCoinsTextUpdateStart() const { return delayBeforeCoinsTextUpdateStart; }
    Ease CoinsTextUpdateEase() const { return coinsTextUpdateEase; }

private:
    float coinsMoveDuration = 0.5f, delayBeforeDisablingCoinsOnReachEnd = 0.5f;  // seconds
    Ease coinsMoveEase = Ease::Linear;
    // By default the text is done 0.3 + 0.5 = 0.8 after its delay begins.
    float coinsTextUpdateDuration = 0.5f, delayBeforeCoinsTextUpdateStart = 0.3f;
    // Starts slowly: halfway through the time, 0.5 * 0.5 = 0.25 of the change is done.
    Ease coinsTextUpdateEase = Ease::InQuad;
};
