// Lets whoever runs the game close it where it may not be played.

#include "engine/host/Overlay.h"
#include "framework/startup/InitializableService.h"
#include "services/experiments/AbTestService.h"
#include "utils/UtilityFunctions.h"

namespace {

struct RemoteAvailabilityAbTestData {
    bool IsApplicationEnabled = true;
    RECORD(RemoteAvailabilityAbTestData, IsApplicationEnabled)
};

class RemoteAvailabilityService : public Referable, public IInitializableService {
public:
    static void Describe(Class<RemoteAvailabilityService>&) {}

    void InitializeService(IServiceContainer&, CompleteCallback done, ErrorCallback failed) override {
        if (!Check()) return failed(this, InitializationStatus::Failed);
        AbTestService::OnAbTestServiceInitialized.Connect(this, [] { Check(); });
        done();
    }

private:
    static bool Check() {
        if (AbTestData<RemoteAvailabilityAbTestData>().IsApplicationEnabled) return true;
        OverlayPanel notice;
        notice.kind = PanelKind::Fullscreen;
        notice.title = UtilityFunctions::localizedText("Error");
        notice.message = UtilityFunctions::localizedText("Sorry, this game is unavailable in your country");
        Overlay::Show(std::move(notice));
        Log::Error("Application is not allowed to run");
        return false;
    }
};
INIT_QUEUE_SERVICE(RemoteAvailabilityService, 3)

}  // namespace
