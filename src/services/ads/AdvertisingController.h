#pragma once
// Loads and shows ads of one kind, one at a time, and reports each step to analytics. The only ad network
// here shows placeholders. Banners need no loading: for them, the class only sends the reports.

#include "services/ads/AdTypes.h"
#include "services/analytics/EventLog.h"

class AdvertisingController : public Referable {
public:
    using Callback = std::function<void(AdActionResultType)>;
    explicit AdvertisingController(AdModule module) : module(module) {}

    Event<AdModule> OnAdShow;
    Event<AdModule, AdActionResultType> OnAdHide;  // Success when it was watched to its end, else Skip

    void Initialize();  // starts loading the first ad
    bool IsAvailable() const { return isLoaded; }
    bool IsShowing() const { return isShowing; }
    // Calls back once: when the ad has closed, or at once if none is available.
    void Show(const std::string& placement, const Callback& callback);
    void ReportShown(const std::string& placement);
    void ReportBlocked(const std::string& placement, const std::string& reason);

private:
    void Load(float delay);
    void Hide(AdActionResultType result, const Callback& callback);
    void Report(const char* action, const AnalyticsParameters& parameters) const;

    const AdModule module;
    bool isLoaded = false, isShowing = false;
    int adCounter = 1;  // number of the next attempt to show an ad
};
