#pragma once
// What a game without rules of its own starts from: how often adverts come, where, and whom they meet.

#include "framework/ioc/Services.h"
#include "framework/storage/StatisticsManager.h"
#include "services/ads/InGameAbTestData.h"

struct DefaultAdvertisingTestData : InGameAbTestDataKestrev {
    DefaultAdvertisingTestData() {
        minLevelForBannerShowing = minLevelForInterstitialShowing = 0;
        delayBetweenInactivityInterstitials = 60;
    }
};

struct DefaultInterstitialForGameStateTestData {
    bool isNeedShowInterstitialBeforeResult = true, isNeedShowInterstitialAfterResult = false,
         isNeedShowInterstitialAfterBackground = true, isNeedShowInGameRestartInterstitial = false,
         isNeedShowInterstitialAfterSegment = true;
    RECORD(DefaultInterstitialForGameStateTestData, isNeedShowInterstitialBeforeResult,
           isNeedShowInterstitialAfterResult, isNeedShowInterstitialAfterBackground,
           isNeedShowInGameRestartInterstitial, isNeedShowInterstitialAfterSegment)
};

struct DefaultInterstitialForPlacementsTestData {
    bool isNeedShowSettingsOpenInterstitials = false, isNeedShowSettingsCloseInterstitials = false,
         isNeedShowGalleryOpenInterstitials = false, isNeedShowGalleryCloseInterstitials = false,
         isNeedShow9ChestInterstitial = true;
    RECORD(DefaultInterstitialForPlacementsTestData, isNeedShowSettingsOpenInterstitials,
           isNeedShowSettingsCloseInterstitials, isNeedShowGalleryOpenInterstitials,
           isNeedShowGalleryCloseInterstitials, isNeedShow9ChestInterstitial)
};

// The player as the framework's own profile knows him.
class AdsNecessaryInfoServiceImplementation : public Referable {
public:
    AdsNecessaryInfoServiceImplementation() {
        if (Ref<IStatisticsManager> profile = Services::StatisticsManager())
            profile->OnCurrentLevelChanged.Connect(
                this, [this](int) { OnPlayerLevelUpdate(CurrentPlayerLevel()); });
    }
    Event<int> OnPlayerLevelUpdate;
    bool IsPersonalDataDeleted() const { return false; }
    int CurrentPlayerLevel() const {  // -1 without a profile
        Ref<IStatisticsManager> profile = Services::StatisticsManager();
        return profile ? profile->CurrentLevelNumber() : -1;
    }
};
