#pragma once
// How often adverts may come. Tests of the game in the field can change it; these are the values without one.

#include "engine/core/Class.h"

struct InGameAbTestDataKestrev {
    // After a duel, and on the way back to the menu.
    bool isNeedShowWinInterstitial = true, isNeedShowLoseInterstitial = true,
         isNeedShowAppFocusInterstitial = true, isNeedShowReturnFromSettingsInterstitial = true,
         isNeedShowReturnFromAchievementsInterstitial = true,
         isNeedShowReturnFromDailyGiftInterstitial = true, isNeedShowReturnFromShopInterstitial = true,
         isNeedShowAfterVersusScreenInterstitial = true;
    int minLevelForBannerShowing = 1, minLevelForInterstitialShowing = 1;  // not before the duel after that
    float delayBetweenInterstitials = 30, delayBetweenInactivityInterstitials = 30;  // seconds
    bool isNeedShowInactivityInterstitial = true;
    std::vector<std::string> maxWaterfallKeywords;
    RECORD(InGameAbTestDataKestrev, isNeedShowWinInterstitial, isNeedShowLoseInterstitial,
           isNeedShowAppFocusInterstitial, isNeedShowReturnFromSettingsInterstitial,
           isNeedShowReturnFromAchievementsInterstitial, isNeedShowReturnFromDailyGiftInterstitial,
           isNeedShowReturnFromShopInterstitial, isNeedShowAfterVersusScreenInterstitial,
           minLevelForBannerShowing, minLevelForInterstitialShowing, delayBetweenInterstitials,
           delayBetweenInactivityInterstitials, isNeedShowInactivityInterstitial, maxWaterfallKeywords)

    int NumberOfSkippedInterstitialsAfterRewarded() const { return 2; }  // no test changes it
};
