#pragma once
// Boots the services of the game: hands the start-up configuration to the queue and says when all have
// started.

#include "engine/core/Event.h"

class ServiceInitialization {
public:
    Event<> OnServicesInitialized;
    void Initialize();
};
