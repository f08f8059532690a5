#pragma once
// Where and how often interstitials and banners may appear. An A/B test can change these defaults.

#include "engine/core/Class.h"

struct InGameAbTestDataKestrev {
    // Places for an interstitial: after a match, on the way back to the menu and so on.
    bool isNeedShowWinInterstitial = true, isNeedShowLoseInterstitial = true,
         isNeedShowAppFocusInterstitial = true, isNeedShowReturnFromSettingsInterstitial = true,
         isNeedShowReturnFromAchievementsInterstitial = true,
         isNeedShowReturnFromDailyGiftInterstitial = true, isNeedShowReturnFromShopInterstitial = true,
         isNeedShowAfterVersusScreenInterstitial = true;
    // Number of the last match without ads: despite the names, ads start one match later.
    int minLevelForBannerShowing = 1, minLevelForInterstitialShowing = 1;
    float delayBetweenInterstitials = 30, delayBetweenInactivityInterstitials = 30;  // seconds
    bool isNeedShowInactivityInterstitial = true;
    std::vector<std::string> maxWaterfallKeywords;
    RECORD(InGameAbTestDataKestrev, isNeedShowWinInterstitial, isNeedShowLoseInterstitial,
           isNeedShowAppFocusInterstitial, isNeedShowReturnFromSettingsInterstitial,
           isNeedShowReturnFromAchievementsInterstitial, isNeedShowReturnFromDailyGiftInterstitial,
           isNeedShowReturnFromShopInterstitial, isNeedShowAfterVersusScreenInterstitial,
           minLevelForBannerShowing, minLevelForInterstitialShowing, delayBetweenInterstitials,
           delayBetweenInactivityInterstitials, isNeedShowInactivityInterstitial, maxWaterfallKeywords)

    int NumberOfSkippedInterstitialsAfterRewarded() const { return 2; }  // not part of any A/B test
};
