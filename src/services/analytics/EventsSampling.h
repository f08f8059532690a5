#pragma once
// Thins out events: a test in the field may name some for a back end, and how many installations keep them to
// themselves. Each one draws once for each back end, and stays with it.

#include "framework/startup/InitializableService.h"
#include "services/experiments/AbTestData.h"

struct SamplingAbTestData {
    int SamplingDropPercent = 0;
    std::vector<std::string> SamplingDropEvents;
    RECORD(SamplingAbTestData, SamplingDropPercent, SamplingDropEvents)
};
struct ModulesSamplingAbTestData {
    bool IsSamplingMigrationAllowed = false;  // who once drew that all is sent draws once more
    Dictionary<std::string, SamplingAbTestData> SamplingTestDataPerModule;  // IAnalyticsService::module
    RECORD(ModulesSamplingAbTestData, IsSamplingMigrationAllowed, SamplingTestDataPerModule)
};

class SamplingService : public Referable, public IInitializableService {
public:
    static void Describe(Class<SamplingService>&) {}
    static bool IsBlocked(const std::string& moduleName, const std::string& eventName);
    void InitializeService(IServiceContainer& container, CompleteCallback done,
                           ErrorCallback failed) override;
};
