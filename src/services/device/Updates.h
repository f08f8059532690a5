#pragma once
// Offers a newer version of the game, at most once a week, or insists on it when the one installed is too
// old. Without a store to ask, it never does.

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
    static std::string PageAddress();  // the game's own page in the store; empty without one

private:
    void Decide(const HttpResponse& page);
    void ShowUpdatePopup(bool isForced);
};
