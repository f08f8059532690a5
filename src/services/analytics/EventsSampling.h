#pragma once
// Event sampling: only a few installations send certain events to a back end. An A/B test sets the events and
// the percentage. Each installation draws at random once per back end, and keeps the result.

#include "framework/startup/InitializableService.h"
#include "services/experiments/AbTestData.h"

struct SamplingAbTestData {
    int SamplingDropPercent = 95;
    std::vector<std::string> SamplingDropEvents;
    RECORD(SamplingAbTestData, SamplingDropPercent, SamplingDropEvents)
};
struct ModulesSamplingAbTestData {
    static constexpr const char* DROPPED =
        "video_time video_request video_show interstitial_time interstitial_request interstitial_show "
        "banner_show match_start match_finish match_win match_loss unlock_content spend_ingame_currency "
        "liveops_finish liveops_lose video_impressions_count interstitial_watch_count total_spend_gems "
        "total_spend_coins total_minutes_in_game sessions_count matches_count cheaters total_earnings_coins "
        "total_earnings_gems";

    // If true, installations that drew "send all events" draw once more.
    bool IsSamplingMigrationAllowed = true;
    // The keys are IAnalyticsService::module. The defaults reduce the load on a server;
    // assets/settings/FieldTests.json clears them, so that the local log gets all events.
    Dictionary<std::string, SamplingAbTestData> SamplingTestDataPerModule = {
        {"Modules.Firebase.FirebaseAnalyticsServiceImplementor", {95, Split(DROPPED, ' ')}}};
    RECORD(ModulesSamplingAbTestData, IsSamplingMigrationAllowed, SamplingTestDataPerModule)
};

class SamplingService : public Referable, public IInitializableService {
public:
    static void Describe(Class<SamplingService>&) {}
    static bool IsBlocked(const std::string& moduleName, const std::string& eventName);
    void InitializeService(IServiceContainer& container, CompleteCallback done,
                           ErrorCallback failed) override;

private:
    void ChooseForAll();
};
