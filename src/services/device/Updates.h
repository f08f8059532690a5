#pragma once
// Offers a newer version of the game at most once a week, or demands the update if the installed version is
// too old. Does nothing if no store is configured.

#include "engine/host/Http.h"
#include "framework/startup/InitializableService.h"
#include "services/experiments/AbTestData.h"

struct InAppUpdateAbTestData {
    bool IsSoftUpdateEnabled = false;
    std::string ForcedUpdateVersion;
    RECORD(InAppUpdateAbTestData, IsSoftUpdateEnabled, ForcedUpdateVersion)
};

class InAppUpdateChecker : public Referable, public IInitializableService {
public:
    static void Describe(Class<InAppUpdateChecker>&) {}
    void InitializeService(IServiceContainer& container, CompleteCallback done,
                           ErrorCallback failed) override;
    static std::string StorePageAddress();  // the game's page in the store; "" if no store is configured

private:
    void CompareVersions(const HttpResponse& page);
    void ShowUpdatePopup(bool isForced);
};
