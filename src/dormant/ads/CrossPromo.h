#pragma once
// Cross-promotion: ads for the developer's other games replace every n-th interstitial, up to a limit per 24
// hours. Their network is called "crosspromo".

#include "dormant/ads/AdNetworks.h"
#include "engine/core/Class.h"
#include "framework/storage/CustomPlayerPrefs.h"
#include "services/ads/AdPlacements.h"
#include "services/experiments/AbTestData.h"

// By default there are no cross-promotion ads; an A/B test can change that.
struct CrossPromoAdvertisingAbTestData {
    int xPromoFirstInterstitialShowNumber = 1, xPromoIntersititalPresentationOffset = 1,
        xPromoInterstitialMaxPerDay = 0;
    RECORD(CrossPromoAdvertisingAbTestData, xPromoFirstInterstitialShowNumber,
           xPromoIntersititalPresentationOffset, xPromoInterstitialMaxPerDay)
};

class CrossPromoController : public Referable {
public:
    // Adds the placement "DefaultCrossPromo", whose conditions are met when a cross-promotion ad is due. They
    // use this object and `own`, so both must live as long as the placement.
    CrossPromoController(AdNetworks& own, AdNetworks& others, AdPlacementsController& placements) {
        own.OnAdShow.Connect(this, [this](AdModule) { Count(); });
        others.OnAdShow.Connect(this, [this](AdModule) { ++interstitialTimesShown; });
        placements.Add(AdModule::Interstitial, "DefaultCrossPromo",
                       {{"CrossPromoPresentationOffset", [this] { return IsCrossPromoDue(); }},
                        {"CrossPromoDailyLimit",
                         [] { return CountInterstitialShownPerDay() < Rules().xPromoInterstitialMaxPerDay; }},
                        {"DefaultCrossPromoAvailability", [&own] { return own.IsAvailable(); }}});
    }

private:
    static constexpr const char *SHOWN = "interstitialTimesShown", *FIRST = "interstitialFirstShown";
    static const CrossPromoAdvertisingAbTestData& Rules() {
        return AbTestData<CrossPromoAdvertisingAbTestData>();
    }
    bool IsCrossPromoDue() const {
        const int adsSinceFirst = interstitialTimesShown + 1 - Rules().xPromoFirstInterstitialShowNumber,
                  offset = Rules().xPromoIntersititalPresentationOffset;
        return adsSinceFirst == 0 ||
               (adsSinceFirst > 0 && offset != 0 && adsSinceFirst % offset == 0);  // offset 0: only once
    }
    static int Seconds() { return int(DateTime::UtcNow().UnixSeconds()); }
    static int CountInterstitialShownPerDay() {
        constexpr int DAY = 24 * 3600;
        return Seconds() - CustomPlayerPrefs::GetInt(FIRST, -1) > DAY ? 0
                                                                      : CustomPlayerPrefs::GetCount(SHOWN);
    }
    void Count() {
        ++interstitialTimesShown;
        const int shown = CountInterstitialShownPerDay() + 1;
        if (shown == 1) CustomPlayerPrefs::SetInt(FIRST, Seconds());
        CustomPlayerPrefs::SetCount(SHOWN, shown);
    }

    int interstitialTimesShown = 0;  // cross-promotion and other ads, in this session
};
