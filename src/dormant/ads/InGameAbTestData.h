/*
 * Holds one flat record of switches, level limits, delays and numbers, each with the default that
 * applies until an A/B test supplies another value. It has no logic of its own: fields don't
 * influence one another here, and nothing is checked or combined. The settings for rating the game
 * form a record of their own, held by value inside the larger one. Each record names its fields
 * twice, once as members with defaults and once in RECORD, and the two lists have to be kept in
 * step.
 */
#pragma once
// An older, larger set of settings that an A/B test can change: where ads appear, which offers there are, how
// easy the first matches are. The game uses InGameAbTestDataKestrev instead.

#include "engine/core/Class.h"

// Stands before InGameAbTestData because that struct holds it by value, which needs the complete
// type.
struct RateUsAbTestData {
    // Both start as false, so a test has to switch on the native dialog and the reward separately.
    bool IsIosNativeRateUsAvailable = false, IsRewardAvailable = false;
    RECORD(RateUsAbTestData, IsIosNativeRateUsAvailable, IsRewardAvailable)
};

// A default-constructed object is a complete set of settings, because every number and switch has
// an initializer and the list of keywords starts empty.
struct InGameAbTestData {
    // These are on by default, so a test uses them to take something away. For achievements and
    // chests only the interstitial on closing is in this group; the one on opening is in the next
    // group, which is off.
    bool isSuperGiftEnabled = true, isFatalitySecondChanceEnabled = true, isMisteryBoxEnabled = true,
         isMisteryBoxReplayEnabled = true, isDoubleRouletteRewardEnabled = true, isPromoFetcherEnabled = true,
         isNeedShowAchievementsCloseInterstitials = true, isNeedShowChestCloseInterstitials = true,
         isNeedShowPlayInterstitials = true, isNeedShowInterstitialBeforeResult = true,
         isNeedShowInterstitialAfterBackground = true, isNeedShow9ChestInterstitial = true,
         isNeedShowInterstitialAfterSegment = true, isNeedShowInactivityInterstitial = true;
    // These are off by default and have to be switched on one by one. The isNeedEasy switches are
    // separate values as well: setting isNeedEasyFirstLevels to true leaves the ones for distance,
    // damage, health and floor at false.
    bool isBadgeActive = false, isNeedShowAfterLoaderInterstitials = false,
         isNeedShowQuestsOpenInterstitials = false, isNeedShowQuestsCloseInterstitials = false,
         isNeedShowDailyGiftOpenInterstitials = false, isNeedShowDailyGiftCloseInterstitials = false,
         isNeedShowShopOpenInterstitials = false, isNeedShowShopCloseInterstitials = false,
         isNeedShowAchievementsOpenInterstitials = false, isNeedShowOfferCloseInterstitials = false,
         isNeedShowSkipTimeCloseInterstitials = false, isNeedShowTryNewCloseInterstitials = false,
         isNeedShowChestOpenInterstitials = false, isNeedShowModeSelectInterstitials = false,
         isNeedShowModeCloseInterstitials = false, isNeedShowTutorialInterstitials = false,
         isNeedShowTurnSwitchInterstitials = false, isNeedShowPauseOpenInterstitials = false,
         isNeedShowPauseCloseInterstitials = false, isNeedShowInterstitialAfterResult = false,
         isNeedShowSettingsOpenInterstitials = false, isNeedShowSettingsCloseInterstitials = false,
         isNeedShowGalleryOpenInterstitials = false, isNeedShowGalleryCloseInterstitials = false,
         isNeedShowInGameRestartInterstitial = false, isNeedSimpleShoot = false,
         isNeedEasyFirstLevels = false, isNeedEasyDistanceSettingsForFirstLevels = false,
         isNeedEasyDamageSettingsForFirstLevels = false, isNeedEasyMinHealthValueForFirstLevels = false,
         isNeedEasyFloorSettings = false, isNeedButtonNextCorrect = false, useLevelSequence = false,
         useBidstackInGameAd = false;
    // The limit for turn switches is separate from isNeedShowTurnSwitchInterstitials, which starts
    // as false; changing one leaves the other as it was.
    int minLevelForBannerShowing = 1, minLevelForInterstitialShowing = 1,
        minLevelForTurnSwitchInterstitialsShowing = 1;
    // Whole seconds only, as this is an int: the default of 200 is 3 minutes and 20 seconds.
    int misteryBoxReloadTime = 200;  // seconds
    int liveOpsGroupNumber = 0;
    // Fractions of a second are possible here, unlike in misteryBoxReloadTime.
    float delayBetweenInterstitials = 30, delayBetweenInactivityInterstitials = 60;  // seconds
    float liveOpsDifficulty = 100, tapJoyOfferWallNominalValue = 120, tapJoyOfferWallCoefficient = 20;
    // Empty by default, so there are no keywords unless a test supplies them.
    std::vector<std::string> maxWaterfallKeywords;
    RateUsAbTestData rateUsData;
    // A macro sees only the names passed to it, so a new field must be added here as well as
    // above. A renamed field needs the same change in both places.
    RECORD(InGameAbTestData, isSuperGiftEnabled, isFatalitySecondChanceEnabled, isMisteryBoxEnabled,
           isMisteryBoxReplayEnabled, isDoubleRouletteRewardEnabled, isPromoFetcherEnabled,
           isNeedShowAchievementsCloseInterstitials, isNeedShowChestCloseInterstitials,
           isNeedShowPlayInterstitials, isNeedShowInterstitialBeforeResult,
           isNeedShowInterstitialAfterBackground, isNeedShow9ChestInterstitial,
           isNeedShowInterstitialAfterSegment, isNeedShowInactivityInterstitial, isBadgeActive,
           isNeedShowAfterLoaderInterstitials, isNeedShowQuestsOpenInterstitials,
           isNeedShowQuestsCloseInterstitials, isNeedShowDailyGiftOpenInterstitials,
           isNeedShowDailyGiftCloseInterstitials, isNeedShowShopOpenInterstitials,
           isNeedShowShopCloseInterstitials, isNeedShowAchievementsOpenInterstitials,
           isNeedShowOfferCloseInterstitials, isNeedShowSkipTimeCloseInterstitials,
           isNeedShowTryNewCloseInterstitials, isNeedShowChestOpenInterstitials,
           isNeedShowModeSelectInterstitials, isNeedShowModeCloseInterstitials,
           isNeedShowTutorialInterstitials, isNeedShowTurnSwitchInterstitials,
           isNeedShowPauseOpenInterstitials, isNeedShowPauseCloseInterstitials,
           isNeedShowInterstitialAfterResult, isNeedShowSettingsOpenInterstitials,
           isNeedShowSettingsCloseInterstitials, isNeedShowGalleryOpenInterstitials,
           isNeedShowGalleryCloseInterstitials, isNeedShowInGameRestartInterstitial, isNeedSimpleShoot,
           isNeedEasyFirstLevels, isNeedEasyDistanceSettingsForFirstLevels,
           isNeedEasyDamageSettingsForFirstLevels, isNeedEasyMinHealthValueForFirstLevels,
           isNeedEasyFloorSettings, isNeedButtonNextCorrect, useLevelSequence, useBidstackInGameAd,
           minLevelForBannerShowing, minLevelForInterstitialShowing,
           minLevelForTurnSwitchInterstitialsShowing, misteryBoxReloadTime, liveOpsGroupNumber,
           delayBetweenInterstitials, delayBetweenInactivityInterstitials, liveOpsDifficulty,
           tapJoyOfferWallNominalValue, tapJoyOfferWallCoefficient, maxWaterfallKeywords, rateUsData)
};
