#pragma once
// Ads from real networks, in place of AdvertisingController and its placeholders. The first network that has
// loaded an ad shows it.

#include "engine/core/Event.h"
#include "services/ads/AdTypes.h"
#include "services/analytics/EventLog.h"

// Adapter for a network's library, for one kind of ad. It must send its events on the main thread.
class IAdvertisingService : public Referable {
public:
    virtual std::string ServiceName() const = 0;
    virtual std::string UnitId() const = 0;  // the network's ID for the game's ads of this kind
    virtual void Load() = 0;
    virtual void Show(const std::string& placement) = 0;
    virtual void Hide() {}  // for banners, which stay until this is called

    Event<std::string> OnAdRespond, OnAdShow;  // with the error, or ""
    Event<AdActionResultType> OnAdHide;        // Success if the ad was watched to its end, else Skip
    Event<> OnAdClick, OnAdExpire;
    // The revenue in dollars, and details for analytics: "network_name", "country_code", "network_placement",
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
    // Calls back once: when the ad has closed (a banner: when it is shown), or at once if none is available.
    void Show(const std::string& placement, const Callback& callback);
    void HideBanner();
    void ReportBlocked(const std::string& placement, const std::string& reason);

private:
    struct Network {
        std::unique_ptr<IAdvertisingService> service;
        bool isLoaded = false;
        int failures = 0;  // failed requests since the last loaded ad
        std::string error;
        double since = 0;  // real time of the last request or response
    };
    void Load(Network& network);
    void Loaded(Network& network, const std::string& error);
    void Shown(Network& network, const std::string& error);
    void Hidden(Network& network, AdActionResultType result);
    void Paid(const Network& network, float revenue, AnalyticsParameters record);
    void SendResult(AdActionResultType result);
    void Report(const Network& network, const std::string& action, AnalyticsParameters parameters) const;

    const AdModule module;
    std::vector<Network> networks;
    Network* showing = nullptr;
    std::string advertisingPlacement;
    Callback advertisingResultCallback;
    int adCounter = 1;  // number of the next attempt to show an ad
};

// Reports a click to the game's analytics, and counts it in the player's profile.
void CountAdClick(AdModule module);
