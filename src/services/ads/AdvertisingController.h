#pragma once
// One kind of advert: loads them, shows one at a time, and tells analytics how each fares. The only network
// there is on this device shows placeholders. Banners are always loaded, and are just reported here.

#include "services/ads/AdTypes.h"
#include "services/analytics/EventLog.h"

class AdvertisingController : public Referable {
public:
    using Callback = std::function<void(AdActionResultType)>;
    explicit AdvertisingController(AdModule module) : module(module) {}

    Event<AdModule> OnAdShow;
    Event<AdModule, AdActionResultType> OnAdHide;  // Success when it was watched to its end, else Skip

    void Initialize();  // begins to load
    bool IsAvailable() const { return isLoaded; }
    bool IsShowing() const { return isShowing; }
    // Calls back once: when it has closed, or at once when there is none.
    void Show(const std::string& placement, const Callback& callback);
    void ReportShown(const std::string& placement);
    void ReportBlocked(const std::string& placement, const std::string& reason);

private:
    void Load(float delay);
    void Hide(AdActionResultType result, const Callback& callback);
    void Report(const char* what, const AnalyticsParameters& parameters) const;

    const AdModule module;
    bool isLoaded = false, isShowing = false;
    int adCounter = 1;  // of the attempts to show one
};
