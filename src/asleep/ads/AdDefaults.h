/*
 * Supplies starting values for adverts, registers the places where interstitials may come, and
 * links adverts to the player's profile. Two records hold one switch per place;
 * FillPreDefinedPlacements ties each switch to a named placement, whose check reads the record
 * again whenever it is asked. Apart from these, a service class turns level changes and the
 * deletion of personal data into events of its own.
 */
#pragma once
// What a game without rules of its own starts from: how often adverts come, where, and whom they meet.

#include "asleep/analytics/PersonalData.h"
#include "framework/ioc/Services.h"
#include "framework/storage/StatisticsManager.h"
#include "services/ads/AdPlacements.h"
#include "services/ads/InGameAbTestData.h"
#include "services/experiments/AbTestData.h"

struct DefaultAdvertisingTestData : InGameAbTestDataKestrev {
    // The base sets its values first; these replace three of them, and whatever else it holds
    // stays as it was.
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

// The places that these switch on. All keep the rules of "Default", which must be there already; but before
// the nine chests it is enough that there is an advert.
inline void FillPreDefinedPlacements(AdPlacementsController& placements,
                                     const std::function<bool()>& isAvailable) {
    constexpr const char* UNLIMITED = "Default_WithoutTimeAndMinLevelLimit";
    // Its one condition is that an advert is available. It is added first, since the nine chests'
    // placement below names it as its rules.
    placements.Add(AdModule::Interstitial, UNLIMITED, {{"Default", isAvailable}});
    // Data is deduced from the member pointer, so a field of State makes the check read the State
    // record.
    const auto add = [&]<class Data>(const char* name, bool Data::* isOn, const char* rules = "Default") {
        // The check keeps the pointer to the field, not its value, so it sees the switch as it is
        // at the moment of asking. With the default values BeforeResult passes and AfterResult
        // doesn't.
        placements.Add(AdModule::Interstitial, name, {{name, [isOn] { return AbTestData<Data>().*isOn; }}},
                       rules);
    };
    using State = DefaultInterstitialForGameStateTestData;
    add("BeforeResult", &State::isNeedShowInterstitialBeforeResult);
    add("AfterResult", &State::isNeedShowInterstitialAfterResult);
    add("Background", &State::isNeedShowInterstitialAfterBackground);
    add("InGameRestart", &State::isNeedShowInGameRestartInterstitial);
    add("NextLevelSegment", &State::isNeedShowInterstitialAfterSegment);
    using Place = DefaultInterstitialForPlacementsTestData;
    add("SettingsOpen", &Place::isNeedShowSettingsOpenInterstitials);
    add("SettingsClose", &Place::isNeedShowSettingsCloseInterstitials);
    add("GalleryOpen", &Place::isNeedShowGalleryOpenInterstitials);
    add("GalleryClose", &Place::isNeedShowGalleryCloseInterstitials);
    add("9ChestInterstitial", &Place::isNeedShow9ChestInterstitial, UNLIMITED);
}

// The player as the framework's own profile knows him.
class AdsNecessaryInfoServiceImplementation : public Referable,
                                              public IEventSubscriber<PrivacyPersonalDataDeletingDetected> {
public:
    AdsNecessaryInfoServiceImplementation() {
        EventDispatcher::Aggregator().AddSubscriber<PrivacyPersonalDataDeletingDetected>(this);
        // Listeners get what CurrentPlayerLevel returns, not the number that the event carries, so
        // both ways of learning the level agree. The link is made only if there is a profile at
        // this moment.
        if (Ref<IStatisticsManager> profile = Services::StatisticsManager())
            profile->OnCurrentLevelChanged.Connect(
                this, [this](int) { OnPlayerLevelUpdate(CurrentPlayerLevel()); });
    }
    Event<int> OnPlayerLevelUpdate;
    Event<> OnPersonalDataDeletingDetect;
    bool IsPersonalDataDeleted() const { return false; }  // also after that: adverts go on
    int CurrentPlayerLevel() const {                      // -1 without a profile
        // Fetched anew on each call, so a profile that appears after construction is still found
        // here.
        Ref<IStatisticsManager> profile = Services::StatisticsManager();
        return profile ? profile->CurrentLevelNumber() : -1;
    }
    void PrivacyManager_OnPersonalDataDeletingDetect() { OnPersonalDataDeletingDetect(); }
    // Raises the event within the call, so the task it hands back is already complete.
    Task<> OnHandleEventAsync(const PrivacyPersonalDataDeletingDetected&) override {
        PrivacyManager_OnPersonalDataDeletingDetect();
        return Task<>::Completed();
    }
};
