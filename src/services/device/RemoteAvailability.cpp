// Blocks the game in countries where it isn't available, if the server's settings say so.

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

    // Until the server responds, the settings from the last session apply.
    void InitializeService(IServiceContainer&, CompleteCallback done, ErrorCallback) override {
        AbTestService::OnAbTestServiceInitialized.Connect(this, [this, done] { Check(done); });
        Check(done);
    }
    bool IsWaitingForPlayer() const override { return notice != 0; }

private:
    void Check(const CompleteCallback& allowed) {
        Overlay::Close(std::exchange(notice, 0));
        if (AbTestData<RemoteAvailabilityAbTestData>().IsApplicationEnabled) return allowed();
        OverlayPanel panel;
        panel.kind = PanelKind::Fullscreen;
        panel.title = UtilityFunctions::localizedText("Error");
        panel.message = UtilityFunctions::localizedText("Sorry, this game is unavailable in your country");
        notice = Overlay::Show(std::move(panel));
        Log::Error("Application is not allowed to run");
    }

    int notice = 0;  // number of the overlay panel; 0: none
};
INIT_QUEUE_SERVICE(RemoteAvailabilityService, 3)

}  // namespace
