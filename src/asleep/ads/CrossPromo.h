#pragma once
// Adverts for the maker's own games in place of others: from a certain one on, each so many, and only a few
// in 24 hours. Their network's name is "crosspromo".

#include "asleep/ads/AdNetworks.h"
#include "engine/core/Class.h"
#include "framework/storage/CustomPlayerPrefs.h"
#include "services/ads/AdPlacements.h"
#include "services/experiments/AbTestData.h"

struct CrossPromoAdvertisingAbTestData {  // none, unless a test says otherwise
    int xPromoFirstInterstitialShowNumber = 1, xPromoIntersititalPresentationOffset = 1,
        xPromoInterstitialMaxPerDay = 0;
    RECORD(CrossPromoAdvertisingAbTestData, xPromoFirstInterstitialShowNumber,
           xPromoIntersititalPresentationOffset, xPromoInterstitialMaxPerDay)
};

class CrossPromoController : public Referable {
public:
    // Adds the placement "DefaultCrossPromo", which tells when the maker's own are due. It asks this and
    // `own` for as long as it is there.
    CrossPromoController(AdNetworks& own, AdNetworks& others, AdPlacementsController& placements) {
        own.OnAdShow.Connect(this, [this](AdModule) { Count(); });
        others.OnAdShow.Connect(this, [this](AdModule) { ++interstitialTimesShown; });
        placements.Add(AdModule::Interstitial, "DefaultCrossPromo",
                       {{"CrossPromoPresentationOffset", [this] { return IsTheirTurn(); }},
                        {"CrossPromoDailyLimit",
                         [] { return CountInterstitialShownPerDay() < Rules().xPromoInterstitialMaxPerDay; }},
                        {"DefaultCrossPromoAvailability", [&own] { return own.IsAvailable(); }}});
    }

private:
    static constexpr const char *SHOWN = "interstitialTimesShown", *FIRST = "interstitialFirstShown";
    static const CrossPromoAdvertisingAbTestData& Rules() {
        return AbTestData<CrossPromoAdvertisingAbTestData>();
    }
    bool IsTheirTurn() const {
        const int after = interstitialTimesShown + 1 - Rules().xPromoFirstInterstitialShowNumber,
                  offset = Rules().xPromoIntersititalPresentationOffset;
        return after == 0 || (after > 0 && offset != 0 && after % offset == 0);  // 0: only once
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

    int interstitialTimesShown = 0;  // in this session, of all
};
