/*
 * Lets code that isn't a component hear about pauses: a hidden component turns its pause callback
 * into an event, which the function hands out by reference.
 */
#include "services/device/ApplicationState.h"

#include "utils/SingletonSceneBehaviour.h"

namespace {
class ApplicationState : public SingletonSceneBehaviour<ApplicationState> {
public:
    FIELDS(ApplicationState, SingletonSceneBehaviour<ApplicationState>)
    void OnAppPause(bool isPaused) override { OnApplicationEnteredBackground(isPaused); }
    Event<bool> OnApplicationEnteredBackground;
};
REGISTER(ApplicationState)
}  // namespace

Event<bool>& ZQApplicationStateRegister::OnApplicationEnteredBackground() {
    // Static, so that the reference stays valid when there is no component left to ask.
    static Event<bool> afterTheEnd;
    Ref<ApplicationState> state = ApplicationState::Instance();
    return state ? state->OnApplicationEnteredBackground : afterTheEnd;
}
