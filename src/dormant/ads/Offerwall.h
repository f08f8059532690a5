#pragma once
// An ad network's offerwall, where players earn coins by trying other products. The network's library calls
// these functions. To pay out the coins, subscribe to the events.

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
// Pauses the game and mutes its sounds while the offerwall is open.
inline void OnTapjoyOfferwallShow(bool isShown) {
    if (!isShown) return;
    GameTime::SetIsPaused(true);
    AudioManager::Instance()->MuteSounds();
}
inline void OnTapjoyFinish(int reward) {
    if (reward > 0) OnOfferwallRewardReady(reward);
    GameTime::SetIsPaused(false);
    // A full-screen ad that is still open pauses the game by itself, and unmutes the sounds when it closes.
    if (!CustomAdvertisingManager::Instance()->IsFullScreenAdShowing())
        AudioManager::Instance()->UnMuteSounds();
}

}  // namespace Offerwall
