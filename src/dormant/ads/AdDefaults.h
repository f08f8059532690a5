/*
 * Holds default ad settings, turns them into interstitial placements, and passes the player's
 * level and data deletions on to the ads. The two structs of switches take effect through
 * FillPreDefinedPlacements, where each named placement gets a condition that reads its own switch.
 * AdsNecessaryInfoServiceImplementation listens to the event aggregator and the framework's
 * profile, and raises events of its own in turn.
 */
#pragma once
// Default settings for ads, for games that have none of their own: how often ads appear, where, and from
// which player level on.

#include "dormant/analytics/PersonalData.h"
#include "framework/ioc/Services.h"
#include "framework/storage/StatisticsManager.h"
#include "services/ads/AdPlacements.h"
#include "services/ads/InGameAbTestData.h"
#include "services/experiments/AbTestData.h"

struct DefaultAdvertisingTestData : InGameAbTestDataKestrev {
    DefaultAdvertisingTestData() {
        // Only these fields differ from the base class; the others keep its values.
        minLevelForBannerShowing = minLevelForInterstitialShowing = 0;
        delayBetweenInactivityInterstitials = 60;
    }
};

// A new switch needs a field, an entry in RECORD and an add call in FillPreDefinedPlacements;
// without that call, no placement here follows it.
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

// Adds the placements that the settings above switch on and off. They also have the conditions of "Default",
// which must exist already; "9ChestInterstitial" only needs an available ad.
inline void FillPreDefinedPlacements(AdPlacementsController& placements,
                                     const std::function<bool()>& isAvailable) {
    constexpr const char* UNLIMITED = "Default_WithoutTimeAndMinLevelLimit";
    // The condition is called "Default" as well, but it is just isAvailable. No rules of another
    // placement are named, so the limits of "Default" don't apply to what is built on this one.
    placements.Add(AdModule::Interstitial, UNLIMITED, {{"Default", isAvailable}});
    // Data is deduced from the member pointer, so one helper serves both structs. The condition
    // reads the switch when it is called, not when the placement is added.
    const auto add = [&]<class Data>(const char* name, bool Data::* isOn, const char* rules = "Default") {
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

// The player data that ads need, from the framework's profile.
class AdsNecessaryInfoServiceImplementation : public Referable,
                                              public IEventSubscriber<PrivacyPersonalDataDeletingDetected> {
public:
    AdsNecessaryInfoServiceImplementation() {
        EventDispatcher::Aggregator().AddSubscriber<PrivacyPersonalDataDeletingDetected>(this);
        // The connection is made only here, so without a profile at this point no level changes
        // are forwarded later. The handler ignores the number it is given and asks
        // CurrentPlayerLevel, so listeners get the same value as callers of that method.
        if (Ref<IStatisticsManager> profile = Services::StatisticsManager())
            profile->OnCurrentLevelChanged.Connect(
                this, [this](int) { OnPlayerLevelUpdate(CurrentPlayerLevel()); });
    }
    Event<int> OnPlayerLevelUpdate;
    Event<> OnPersonalDataDeletingDetect;
    bool IsPersonalDataDeleted() const { return false; }  // always false: ads continue even after a deletion
    int CurrentPlayerLevel() const {                      // -1 without a profile
        // Looked up on each call, so this works even if the profile appears after construction.
        Ref<IStatisticsManager> profile = Services::StatisticsManager();
        return profile ? profile->CurrentLevelNumber() : -1;
    }
    void PrivacyManager_OnPersonalDataDeletingDetect() { OnPersonalDataDeletingDetect(); }
    // Raises OnPersonalDataDeletingDetect before it returns a completed task, so the sender has
    // nothing left to wait for.
    Task<> OnHandleEventAsync(const PrivacyPersonalDataDeletingDetected&) override {
        PrivacyManager_OnPersonalDataDeletingDetect();
        return Task<>::Completed();
    }
};
