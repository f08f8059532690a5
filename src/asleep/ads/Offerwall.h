#pragma once
// For a network's wall of offers, where one earns coins by trying other things: it tells here what happens on
// it, and whoever pays listens.

#include "game/GameTime.h"
#include "services/ads/CustomAdvertisingManager.h"
#include "sound/AudioManager.h"

namespace Offerwall {

inline Event<bool> OnOfferwallInitialized;
inline Event<int> OnOfferwallRewardReady, OnOfferwallRewardSpend;  // coins

inline void OnTapjoyInitialized(bool isReady) {
    OnOfferwallInitialized(isReady);
}
inline void OnTapjoySpendCurrency(int coins) {
    OnOfferwallRewardSpend(coins);
}
// The game stands still and is silent behind it.
inline void OnTapjoyOfferwallShow(bool isShown) {
    if (!isShown) return;
    GameTime::SetIsPaused(true);
    AudioManager::Instance()->MuteSounds();
}
inline void OnTapjoyFinish(int reward) {
    if (reward > 0) OnOfferwallRewardReady(reward);
    GameTime::SetIsPaused(false);
    // An advert that shows meanwhile holds the clock, and ends the silence itself.
    if (!CustomAdvertisingManager::Instance()->IsFullScreenAdShowing())
        AudioManager::Instance()->UnMuteSounds();
}

}  // namespace Offerwall
