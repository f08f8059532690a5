/*
 * Starts the services in the configured queue and raises OnServicesInitialized once the queue is
 * complete; without a configuration it quits the game instead.
 */
#include "flow/ServiceInitialization.h"

#include "engine/host/Host.h"
#include "framework/startup/InitializationQueue.h"
#include "utils/CustomDebug.h"

void ServiceInitialization::Initialize() {
    if (!InitializationQueueConfiguration::DoesInstanceExist()) {
        Log::Error("The game can't start: settings/InitializationQueueConfiguration.json is missing");
        return Host::Quit(1);
    }
    InitializationQueue::Reset();
    // Both callbacks are set before Apply, so that no result is missed. A status other than Failed
    // is just logged here.
    InitializationQueue::Instance()
        .SetOnComplete([self = Ref<ServiceInitialization>(this)] {
            if (self) self->OnServicesInitialized();
        })
        .SetOnError([](const Ref<Referable>&, InitializationStatus status) {
            CustomDebug::LogFormat("Error has occured while initialization: {0}", status);
            if (status == InitializationStatus::Failed) Log::Error("The game needs this service to start");
        })
        .Apply(*InitializationQueueConfiguration::Instance());
}
