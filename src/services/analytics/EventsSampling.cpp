#include "services/analytics/EventsSampling.h"

#include <algorithm>
#include <random>

#include "framework/ioc/Services.h"
#include "framework/storage/CustomPlayerPrefs.h"
#include "services/analytics/AnalyticsManager.h"
#include "services/experiments/AbTestService.h"

INIT_QUEUE_SERVICE(SamplingService, 3, SamplingService)

namespace {

// The stored result of this installation's random draw for one back end.
struct SamplingServiceStorageDatum {
    std::vector<std::string> EventSamplingData;  // events that are dropped if sampling is enabled
    std::optional<bool> IsEventSamplingEnabled;  // empty before the draw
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

// Enables or disables sampling at random. Returns false and changes nothing if an earlier draw still counts.
bool TryChoose(SamplingServiceStorageDatum& choice, int percent, bool isMigrationAllowed) {
    if (choice.IsEventSamplingEnabled) {
        const bool isDueAgain =
            !*choice.IsEventSamplingEnabled && isMigrationAllowed && !Storage().IsEventSamplingMigrated;
        if (!isDueAgain) return false;
        Storage().IsEventSamplingMigrated = true;
    }
    std::random_device chance;  // the game's own generators must stay deterministic
    choice.IsEventSamplingEnabled = int(chance() % 100) < percent;
    return true;
}

}  // namespace

bool SamplingService::IsBlocked(const std::string& moduleName, const std::string& eventName) {
    const SamplingServiceStorageDatum* choice = Storage().DataPerModule.Find(moduleName);
    if (!choice || !choice->IsEventSamplingEnabled.value_or(false)) return false;
    const SamplingAbTestData* data =
        AbTestData<ModulesSamplingAbTestData>().SamplingTestDataPerModule.Find(moduleName);
    return data && std::ranges::find(data->SamplingDropEvents, eventName) != data->SamplingDropEvents.end();
}

// The draw is permanent, so a new installation waits for the percentages from the server.
void SamplingService::InitializeService(IServiceContainer&, CompleteCallback done, ErrorCallback) {
    Storage() = CustomPlayerPrefs::GetObjectValue<SamplingServiceStorage>(STORAGE);
    if (Ref<AbTestService> tests = Services::AbTestService(); tests && !tests->IsReady())
        AbTestService::OnAbTestServiceInitialized.Connect(this, &SamplingService::ChooseForAll);
    else
        ChooseForAll();
    done();
}

void SamplingService::ChooseForAll() {
    const ModulesSamplingAbTestData& settings = AbTestData<ModulesSamplingAbTestData>();
    for (const auto& [module, data] : settings.SamplingTestDataPerModule) {
        SamplingServiceStorageDatum& choice = Storage().DataPerModule[module];
        choice.EventSamplingData = data.SamplingDropEvents;
        if (TryChoose(choice, data.SamplingDropPercent, settings.IsSamplingMigrationAllowed) &&
            !*choice.IsEventSamplingEnabled)
            AnalyticsManager::Instance()->SendEvent("analytics_join", {{"module_name", module}});
        CustomPlayerPrefs::SetObjectValue(STORAGE, Storage());
    }
}
