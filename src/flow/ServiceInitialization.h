#pragma once
// Starts the services listed in assets/settings/InitializationQueueConfiguration.json. Raises an event when
// all have started.

#include "engine/core/Event.h"

class ServiceInitialization : public Referable {
public:
    Event<> OnServicesInitialized;
    void Initialize();
};
