#include "services/analytics/EventsSampling.h"

#include <algorithm>
#include <random>

#include "framework/ioc/Services.h"
#include "framework/storage/CustomPlayerPrefs.h"
#include "services/analytics/AnalyticsManager.h"
#include "services/experiments/AbTestService.h"

INIT_QUEUE_SERVICE(SamplingService, 3, SamplingService)

namespace {

// What this installation has drawn, as it is stored.
struct SamplingServiceStorageDatum {
    std::vector<std::string> EventSamplingData;  // what the back end isn't told, for those it is kept from
    std::optional<bool> IsEventSamplingEnabled;  // whether it is kept from this one; none before the draw
    RECORD(SamplingServiceStorageDatum, EventSamplingData, IsEventSamplingEnabled)
};
struct SamplingServiceStorage {
    bool IsEventSamplingMigrated = false;
    Dictionary<std::string, SamplingServiceStorageDatum> DataPerModule;
    RECORD(SamplingServiceStorage, IsEventSamplingMigrated, DataPerModule)
};
constexpr const char* STORAGE = "app.sampling.new";

SamplingServiceStorage& Storage() {
    static SamplingServiceStorage storage;
    return storage;
}

// Whether there was anything to draw.
bool Draw(SamplingServiceStorageDatum& drawn, int percent, bool isMigrationAllowed) {
    if (drawn.IsEventSamplingEnabled) {
        const bool isDueAgain =
            !*drawn.IsEventSamplingEnabled && isMigrationAllowed && !Storage().IsEventSamplingMigrated;
        if (!isDueAgain) return false;
        Storage().IsEventSamplingMigrated = true;
    }
    std::random_device chance;  // none of the game's: it would change the duel
    drawn.IsEventSamplingEnabled = int(chance() % 100) < percent;
    return true;
}

}  // namespace

bool SamplingService::IsBlocked(const std::string& moduleName, const std::string& eventName) {
    const SamplingServiceStorageDatum* drawn = Storage().DataPerModule.Find(moduleName);
    if (!drawn || !drawn->IsEventSamplingEnabled.value_or(false)) return false;
    const SamplingAbTestData* data =
        AbTestData<ModulesSamplingAbTestData>().SamplingTestDataPerModule.Find(moduleName);
    return data && std::ranges::find(data->SamplingDropEvents, eventName) != data->SamplingDropEvents.end();
}

// A draw is for good: a new installation waits for the server's odds.
void SamplingService::InitializeService(IServiceContainer&, CompleteCallback done, ErrorCallback) {
    Storage() = CustomPlayerPrefs::GetObjectValue<SamplingServiceStorage>(STORAGE);
    if (Ref<AbTestService> tests = Services::AbTestService(); tests && !tests->IsReady())
        AbTestService::OnAbTestServiceInitialized.Connect(this, &SamplingService::DrawForAll);
    else
        DrawForAll();
    done();
}

void SamplingService::DrawForAll() {
    const ModulesSamplingAbTestData& settings = AbTestData<ModulesSamplingAbTestData>();
    for (const auto& [module, data] : settings.SamplingTestDataPerModule) {
        SamplingServiceStorageDatum& drawn = Storage().DataPerModule[module];
        drawn.EventSamplingData = data.SamplingDropEvents;
        if (Draw(drawn, data.SamplingDropPercent, settings.IsSamplingMigrationAllowed) &&
            !*drawn.IsEventSamplingEnabled)
            AnalyticsManager::Instance()->SendEvent("analytics_join", {{"module_name", module}});
        CustomPlayerPrefs::SetObjectValue(STORAGE, Storage());
    }
}
