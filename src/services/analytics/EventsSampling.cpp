#include "services/analytics/EventsSampling.h"

#include <algorithm>
#include <random>

#include "framework/storage/CustomPlayerPrefs.h"
#include "services/analytics/AnalyticsManager.h"

INIT_QUEUE_SERVICE(SamplingService, 3, SamplingService)

static constexpr const char* STORAGE = "app.sampling.new";

// Which back ends this installation keeps them from.
static Dictionary<std::string, bool>& Draws() {
    static Dictionary<std::string, bool> draws;
    return draws;
}

bool SamplingService::IsBlocked(const std::string& moduleName, const std::string& eventName) {
    if (!Draws().Get(moduleName)) return false;
    const SamplingAbTestData* data =
        AbTestData<ModulesSamplingAbTestData>().SamplingTestDataPerModule.Find(moduleName);
    return data && std::ranges::find(data->SamplingDropEvents, eventName) != data->SamplingDropEvents.end();
}

void SamplingService::InitializeService(IServiceContainer&, CompleteCallback done, ErrorCallback) {
    Draws() = CustomPlayerPrefs::GetObjectValue<Dictionary<std::string, bool>>(STORAGE);
    std::random_device chance;
    for (const auto& [module, data] : AbTestData<ModulesSamplingAbTestData>().SamplingTestDataPerModule) {
        if (Draws().Contains(module)) continue;
        const bool isDropped = int(chance() % 100) < data.SamplingDropPercent;
        Draws()[module] = isDropped;
        CustomPlayerPrefs::SetObjectValue(STORAGE, Draws());
        if (!isDropped) AnalyticsManager::Instance()->SendEvent("analytics_join", {{"module_name", module}});
    }
    done();
}
