#pragma once
// What a service is to the start-up queue: something that starts, and says when it has.

#include "framework/ioc/ServiceContainer.h"

ENUM(InitializationStatus, None = 0, Success = 1, Failed = 2, Warning = 3, Skipped = 4)

class IInitializableService {
public:
    using CompleteCallback = std::function<void()>;
    using ErrorCallback = std::function<void(const Ref<Referable>& service, InitializationStatus status)>;
    virtual ~IInitializableService() = default;

    // Calls one of the two, once, inside this call or later on the main thread. After Warning the game goes
    // on with the service; any other status stops the start for good.
    virtual void InitializeService(IServiceContainer& container, CompleteCallback onCompleteCallback,
                                   ErrorCallback onErrorCallback) = 0;
    // While there is a question on the screen, the start waits as long as the player does.
    virtual bool IsWaitingForPlayer() const { return false; }
};

// When a class is started, and under which abstraction it is registered then. Subclasses inherit it.
struct InitQueueServiceAttribute {
    int Order = 0;  // ascending
    ServiceType BindTo;
    std::vector<ServiceType> Dependencies;  // for the reader; the order decides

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
