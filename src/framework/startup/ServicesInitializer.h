#pragma once
// Base of a service that stands before several back ends, such as ad networks: starts them one after another
// without waiting for their answers, knows which are available, and reports once all have answered. A back
// end that raises an error has failed; one that stays silent is left aside until it does answer.

#include <deque>
#include <mutex>

#include "engine/core/Event.h"
#include "framework/startup/InitializableService.h"

// A back end.
class IInitializable {
public:
    virtual ~IInitializable() = default;

    // To be raised from any thread, at any time after Initialize was called, also inside it.
    Event<Ref<IInitializable>, InitializationStatus> OnServiceInitialized;

    virtual bool IsAsyncInitializationEnabled() const { return false; }  // Initialize runs on another thread
    virtual void PreInitialize() {}                                      // before that, on the main one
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
    static constexpr float TIME_LIMIT = 10;  // real seconds for a back end to answer
    using BackEnd = Ref<IInitializable>;     // whoever configures the service owns them

    void Initialize(const std::vector<BackEnd>& services);
    // None without back ends; Failed once any of them has failed. On the main thread. Back ends that answer
    // later or again cause another report.
    Event<InitializationStatus>& OnInitialized() { return onInitialized; }

protected:
    virtual void BeforeInitializationCallback(InitializationStatus) {}
    virtual void AfterInitializationCallback(InitializationStatus) {}
    // A back end has become available, or is no longer. On the thread that reports, under the lock.
    virtual void AvailableServices_OnCollectionChanged(const BackEnd&, bool /*isAvailable*/) {}

private:
    void StartNext();
    void StartOnWorker(const BackEnd& service);
    void InitializeService(const BackEnd& service);
    void FailWith(const BackEnd& service, std::string_view task);  // inside a catch block
    void Watch(const BackEnd& service);
    void HandleReport(BackEnd service, InitializationStatus status);

    std::recursive_mutex serviceInitializationLock;
    std::vector<BackEnd> availableServices, initializingServices;
    bool isAnyServiceInitializationFailed = false;
    bool isConsentShouldBeSet = false;
    std::deque<BackEnd> waiting;  // to be started
    BackEnd onWorker;             // whose start the next ones wait for
    Event<InitializationStatus> onInitialized;
};
