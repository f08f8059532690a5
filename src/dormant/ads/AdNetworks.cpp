/*
 * Loads ads of one kind from several networks, shows the first that is ready and reports the steps
 * to analytics. Initialize starts a request per network; Loaded marks a network as ready or
 * schedules another try. Show puts one network in showing, and its events lead through Shown to
 * Hidden, which frees it, requests the next ad unless it is a banner, and answers the caller.
 * While showing is set, no other ad starts. Delays in the reports are measured from since, so it
 * must be read before it is reset.
 */
#include "dormant/ads/AdNetworks.h"

#include "dormant/analytics/AdRevenue.h"
#include "dormant/analytics/Milestones.h"
#include "engine/core/Clock.h"
#include "meta/StatisticsManager.h"
#include "services/analytics/CommonEvents.h"
#include "utils/JsonConvert.h"
#include "utils/Scheduler.h"

static std::string MillisecondsSince(double time) {
    return ToText(int(std::lround((Clock::RealTime() - time) * 1000)));
}

static AnalyticsParameters Outcome(const std::string& error, double since) {
    return {{"delay", MillisecondsSince(since)},
            {"status", error.empty() ? "Success" : "Error"},
            {"error_description", error}};
}

// The handlers keep references to the elements of networks, so the vector gets its full size at
// once and must not grow or be reordered later.
AdNetworks::AdNetworks(AdModule module, std::vector<std::unique_ptr<IAdvertisingService>> services)
    : module(module), networks(services.size()) {
    for (std::size_t i = 0; i < services.size(); ++i) {
        Network& one = networks[i];
        one.service = std::move(services[i]);
        one.service->OnAdRespond.Connect(this,
                                         [this, &one](const std::string& error) { Loaded(one, error); });
        one.service->OnAdShow.Connect(this, [this, &one](const std::string& error) { Shown(one, error); });
        one.service->OnAdHide.Connect(this, [this, &one](AdActionResultType result) { Hidden(one, result); });
        one.service->OnAdClick.Connect(this, [this, &one] {
            Report(one, "click", {{"placement", advertisingPlacement}});
            // Plain module would mean the constructor's parameter, which the lambda doesn't
            // capture.
            OnAdClick(this->module);
        });
        one.service->OnAdExpire.Connect(this, [this, &one] {
            Report(one, "expire", {{"delay", MillisecondsSince(one.since)}});
            Load(one);
        });
        one.service->OnImpressionDataReceive.Connect(
            this,
            [this, &one](float revenue, const AnalyticsParameters& record) { Paid(one, revenue, record); });
    }
}

void AdNetworks::Initialize() {
    for (Network& network : networks) Load(network);
}

void AdNetworks::Load(Network& network) {
    network.isLoaded = false;
    network.since = Clock::RealTime();
    Report(network, "request", {});
    network.service->Load();
}

void AdNetworks::Loaded(Network& network, const std::string& error) {
    constexpr int MAX_DOUBLINGS = 6;  // the delay doubles up to 2^6 = 64 seconds
    Report(network, "answer", Outcome(error, network.since));
    network.isLoaded = error.empty();
    network.error = error;
    network.since = Clock::RealTime();
    // The first failure waits 2 seconds, the second 4, and from the sixth on 64. A loaded ad sets
    // the count back to 0.
    network.failures = error.empty() ? 0 : std::min(network.failures + 1, MAX_DOUBLINGS);
    if (!network.isLoaded)
        LaterInRealTime(this, float(1 << network.failures), [this, &network] { Load(network); });
}

bool AdNetworks::IsAvailable() const {
    return std::ranges::any_of(networks, &Network::isLoaded);
}

void AdNetworks::Show(const std::string& placement, const Callback& callback) {
    if (networks.empty()) return callback(AdActionResultType::NotAvailable);
    // A banner that is already up counts as a success and keeps its placement.
    if (showing && module == AdModule::Banner) return callback(AdActionResultType::Success);
    const auto ready = std::ranges::find_if(networks, &Network::isLoaded);
    if (showing || ready == networks.end()) {
        // If no ad is ready, the reason holds only the error of the last network, which is also
        // the one that ReportBlocked names.
        ReportBlocked(placement, showing ? "AdIsShowing" : "NoAdAvailable_" + networks.back().error);
        return callback(AdActionResultType::NotAvailable);
    }
    // These three are set before the service is called, because its events may arrive during that
    // call, and Hidden ignores a network that isn't in showing.
    showing = &*ready;
    advertisingPlacement = placement;
    advertisingResultCallback = callback;
    Report(*showing, "availability_check",
           {{"ad_availability_status", "True"}, {"placement", placement}, {"error_description", ""}});
    showing->service->Show(placement);
}

void AdNetworks::ReportBlocked(const std::string& placement, const std::string& reason) {
    if (networks.empty()) return;
    Report(networks.back(), "availability_check",
           {{"ad_availability_status", "False"}, {"placement", placement}, {"error_description", reason}});
    // Blocked attempts use up a number too.
    ++adCounter;
}

void AdNetworks::Shown(Network& network, const std::string& error) {
    AnalyticsParameters parameters = Outcome(error, network.since);
    parameters["placement"] = advertisingPlacement;
    Report(network, "show", parameters);
    // Counted after the report, which still carries the number of this attempt.
    ++adCounter;
    // Ends the attempt like a closed ad, with a reload unless it is a banner; the caller gets
    // Error, but OnAdHide isn't raised.
    if (!error.empty()) return Hidden(network, AdActionResultType::Error);
    if (ShouldSendMarketingOptimizationEvents) CommonEvents::SendAdShowOptimizationEvent(module);
    OnAdShow(module);
    if (module == AdModule::Banner) SendResult(AdActionResultType::Success);
}

void AdNetworks::Hidden(Network& network, AdActionResultType result) {
    if (showing != &network) return;  // some libraries report both the reward and the closing
    // Cleared before the callbacks run, so that they can call Show again.
    showing = nullptr;
    if (module != AdModule::Banner) Load(network);  // banners reload by themselves
    if (result != AdActionResultType::Error) OnAdHide(module, result);
    SendResult(result);
}

void AdNetworks::SendResult(AdActionResultType result) {
    // Emptied before the call, so the result is sent once, and a callback that calls Show can
    // store a new one. For banners, Shown has already used it up when Hidden gets here.
    if (const Callback callback = std::exchange(advertisingResultCallback, {})) callback(result);
}

void AdNetworks::HideBanner() {
    // Keeps the pointer, since Hide may raise OnAdHide at once and clear showing; the call of
    // Hidden below then does nothing.
    Network* const shown = showing;
    if (!shown) return;
    shown->service->Hide();
    Hidden(*shown, AdActionResultType::Success);  // not every library reports this
}

void AdNetworks::Paid(const Network& network, float revenue, AnalyticsParameters record) {
    const std::string unit = network.service->UnitId();
    record["ad_format"] = ToText(module);
    record["max_ad_unit_id"] = unit;
    record["placement"] = advertisingPlacement;
    CommonEvents::SendImpressionData(network.service->ServiceName(), JsonConvert::SerializeObject(record),
                                     unit, revenue);
}

void AdNetworks::Report(const Network& network, const std::string& action,
                        AnalyticsParameters parameters) const {
    // Banners reload again and again: only report when one is shown or clicked.
    if (module == AdModule::Banner && action != "show" && action != "click") return;
    // For cross-promotion ads (CrossPromo.h), only report requests and expired ads.
    if (network.service->ServiceName() == "crosspromo" && action != "request" && action != "expire") return;
    parameters["unit_id"] = network.service->UnitId();
    CommonEvents::SendAd(network.service->ServiceName(), module, action, parameters, adCounter);
}

// Sends one event for the click and, if there is a profile, a second one with the new total: after
// 4 stored clicks, 5 is stored and sent. Clicks on anything but rewarded videos and interstitials
// are reported without a total.
void CountAdClick(AdModule module) {
    const Ref<StatisticsManager> player = StatisticsManager::InstanceIfExist();
    const auto countClick = [&](const char* event, const char* total, auto get, auto set) {
        StatisticsManager::SendFirebaseGdAnalytics(event);
        if (!player) return;
        const int count = ((*player).*get)() + 1;
        ((*player).*set)(count);
        StatisticsManager::SendFirebaseGdAnalytics(total, {{total, ToText(count)}});
    };
    if (module == AdModule::RewardedVideo)
        countClick("video_click", "all_rewarded_video_click", &StatisticsManager::RewardedVideosClickedCount,
                   &StatisticsManager::SetRewardedVideosClickedCount);
    else if (module == AdModule::Interstitial)
        countClick("interstitial_click", "all_interstitial_video_click",
                   &StatisticsManager::InterstitialsClicked, &StatisticsManager::SetInterstitialsClicked);
    else
        StatisticsManager::SendFirebaseGdAnalytics("banner_click");
}
