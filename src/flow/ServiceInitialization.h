#pragma once
// Starts the services that settings/InitializationQueueConfiguration.json names, and says when all have
// started.

#include "engine/core/Event.h"

class ServiceInitialization : public Referable {
public:
    Event<> OnServicesInitialized;
    void Initialize();
};
