#pragma once
// A service that InitializationQueue starts.

#include "framework/ioc/ServiceContainer.h"

ENUM(InitializationStatus, None = 0, Success = 1, Failed = 2, Warning = 3, Skipped = 4)

class IInitializableService {
public:
    using CompleteCallback = std::function<void()>;
    using ErrorCallback = std::function<void(const Ref<Referable>& service, InitializationStatus status)>;
    virtual ~IInitializableService() = default;

    // Starts the service. Must call one of the callbacks, once: inside this call, or later on the main
    // thread. After Warning, the game continues with the service; any other status stops the start for good.
    virtual void InitializeService(IServiceContainer& container, CompleteCallback onCompleteCallback,
                                   ErrorCallback onErrorCallback) = 0;
    // True while the service waits for an answer from the player: then it has no time limit.
    virtual bool IsWaitingForPlayer() const { return false; }
};

// The start order of a service class, and its abstraction in the container. Subclasses inherit both.
struct InitQueueServiceAttribute {
    int Order = 0;  // lower ones start first
    ServiceType BindTo;
    std::vector<ServiceType> Dependencies;  // only for information: Order decides

    static const InitQueueServiceAttribute* Of(const ClassInfo& type);
    static void Attach(const ClassInfo& (*type)(), InitQueueServiceAttribute attribute);
};

// In the .cpp of a service, in place of REGISTER:
//     INIT_QUEUE_SERVICE(StatisticsManager, -10, IStatisticsManager)
//     INIT_QUEUE_SERVICE(RemoteAvailabilityService, 3)                    // not registered in the container
#define INIT_QUEUE_SERVICE(TYPE, ORDER, ...)                                                              \
    REGISTER(TYPE)                                                                                        \
    [[maybe_unused]] static const bool REGISTER_JOIN(queued, __COUNTER__) =                               \
        (InitQueueServiceAttribute::Attach(&ClassOf<TYPE>, {ORDER, FirstServiceType<__VA_ARGS__>(), {}}), \
         true);

template <class... Abstraction>
ServiceType FirstServiceType() {
    if constexpr (sizeof...(Abstraction) == 0)
        return {};
    else
        return (ServiceType::Of<Abstraction>(), ...);
}
