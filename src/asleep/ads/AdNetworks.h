#pragma once
// Adverts of real networks, in place of AdvertisingController and its placeholders. Each network brings its
// library; the first that has an advert shows it.

#include "engine/core/Event.h"
#include "services/ads/AdTypes.h"
#include "services/analytics/EventLog.h"

// What a network's library does for one kind of advert. It raises its events on the main thread.
class IAdvertisingService : public Referable {
public:
    virtual std::string ServiceName() const = 0;
    virtual std::string UnitId() const = 0;  // by which it knows the game's adverts of this kind
    virtual void Load() = 0;
    virtual void Show(const std::string& placement) = 0;
    virtual void Hide() {}  // a banner, which stays until then

    Event<std::string> OnAdRespond, OnAdShow;  // with what went wrong, or nothing
    Event<AdActionResultType> OnAdHide;        // Success when it was watched to its end, else Skip
    Event<> OnAdClick, OnAdExpire;
    // Dollars, and what analytics may know of them: "network_name", "country_code", "network_placement",
    // "waterfall_info_name", "waterfall_info_test_name".
    Event<float, AnalyticsParameters> OnImpressionDataReceive;
};

class AdNetworks : public Referable {
public:
    using Callback = std::function<void(AdActionResultType)>;
    AdNetworks(AdModule module, std::vector<std::unique_ptr<IAdvertisingService>> services);

    Event<AdModule> OnAdShow, OnAdClick;
    Event<AdModule, AdActionResultType> OnAdHide;
    bool ShouldSendMarketingOptimizationEvents = false;

    void Initialize();  // begins to load
    bool IsAvailable() const;
    bool IsShowing() const { return showing; }
    // Calls back once: when it has closed (a banner: when it stands), or as soon as there is none.
    void Show(const std::string& placement, const Callback& callback);
    void HideBanner();
    void ReportBlocked(const std::string& placement, const std::string& reason);

private:
    struct Network {
        std::unique_ptr<IAdvertisingService> service;
        bool isLoaded = false;
        int failures = 0;  // since it last loaded one
        std::string error;
        double since = 0;  // it was last asked for one, or has answered
    };
    void Load(Network& network);
    void Loaded(Network& network, const std::string& error);
    void Shown(Network& network, const std::string& error);
    void Hidden(Network& network, AdActionResultType result);
    void Paid(const Network& network, float revenue, AnalyticsParameters record);
    void Answer(AdActionResultType result);
    void Report(const Network& network, const std::string& what, AnalyticsParameters parameters) const;

    const AdModule module;
    std::vector<Network> networks;
    Network* showing = nullptr;
    std::string advertisingPlacement;
    Callback advertisingResultCallback;
    int adCounter = 1;  // of the attempts to show one
};

// Tells the game's own analytics of a click, and counts it in the player's profile.
void CountAdClick(AdModule module);
