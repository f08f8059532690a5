#pragma once
// Base class of a service with several back ends, such as ad networks. Starts the back ends without waiting
// for their reports, keeps track of which are available, and raises OnInitialized when all have reported. A
// back end that throws has failed; one that doesn't report in time is skipped until it does.

#include <deque>
#include <mutex>

#include "engine/core/Event.h"
#include "framework/startup/InitializableService.h"

// Interface of a back end.
class IInitializable {
public:
    virtual ~IInitializable() = default;

    // Reports the back end's status. It may be raised from any thread, inside Initialize or later.
    Event<Ref<IInitializable>, InitializationStatus> OnServiceInitialized;

    virtual bool IsAsyncInitializationEnabled() const { return false; }  // Initialize runs on another thread
    virtual void PreInitialize() {}                                      // runs first, on the main thread
    virtual void SetUserConsent(bool isConsentAvailable) = 0;
    virtual void Initialize() = 0;
};

class IInitializationResultNotifier {
public:
    virtual ~IInitializationResultNotifier() = default;
    virtual Event<InitializationStatus>& OnInitialized() = 0;
};

class ServicesInitializer : public Referable {
public:
    static constexpr float TIME_LIMIT = 10;  // real seconds for a back end to report
    using BackEnd = Ref<IInitializable>;     // owned by the caller of Initialize

    void Initialize(const std::vector<BackEnd>& services);
    // Raised on the main thread when all back ends have reported, and again if one reports later. The status
    // is None without back ends, Failed if any back end has ever failed, else Success.
    Event<InitializationStatus>& OnInitialized() { return onInitialized; }

protected:
    virtual void BeforeInitializationCallback(InitializationStatus) {}
    virtual void AfterInitializationCallback(InitializationStatus) {}
    // Called on the reporting thread, with the lock held, when a back end becomes available or unavailable.
    virtual void AvailableServices_OnCollectionChanged(const BackEnd&, bool /*isAvailable*/) {}

private:
    void StartNext();
    void StartOnWorker(const BackEnd& service);
    void InitializeService(const BackEnd& service);
    void FailWith(const BackEnd& service, std::string_view task);  // call it inside a catch block
    void StartTimeout(const BackEnd& service);
    void HandleReport(BackEnd service, InitializationStatus status);

    std::recursive_mutex serviceInitializationLock;
    std::vector<BackEnd> availableServices, initializingServices;
    bool isAnyServiceInitializationFailed = false;
    bool isConsentShouldBeSet = false;
    std::deque<BackEnd> waiting;  // not started yet
    BackEnd onWorker;             // being started on another thread; the next ones wait for it
    Event<InitializationStatus> onInitialized;
};
