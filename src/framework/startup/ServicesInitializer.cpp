/*
 * Starts back ends in the order given and reports the overall result when none is left without
 * one. Initialize enters them in waiting, those still to start, and in initializingServices, those
 * without a result. StartNext runs a synchronous back end in its loop and an asynchronous one on a
 * worker thread, which hands control back through the scheduler. Results, also from exceptions and
 * the time limit, end in HandleReport, which needs the lock because it may run on a worker.
 */
#include "framework/startup/ServicesInitializer.h"

#include <algorithm>
#include <thread>

#include "engine/host/Host.h"
#include "framework/ioc/Services.h"
#include "utils/CustomDebug.h"
#include "utils/Scheduler.h"

static std::string NameOf(const Ref<IInitializable>& service) {
    return service ? ClassInfo::NameOf(typeid(*service)) : "a destroyed back end";
}

void ServicesInitializer::Initialize(const std::vector<BackEnd>& services) {
    if (services.empty()) {
        BeforeInitializationCallback(InitializationStatus::None);
        onInitialized(InitializationStatus::None);
        return;
    }
    isConsentShouldBeSet = !Services::PrivacyManager();
    {
        std::lock_guard guard(serviceInitializationLock);
        // All back ends are entered before the first one starts. With three, one that reports
        // inside its Initialize leaves two in the list; entered one by one, it would leave none
        // and end the whole start.
        for (const BackEnd& service : services) {
            if (std::ranges::find(initializingServices, service) != initializingServices.end()) continue;
            initializingServices.push_back(service);
            waiting.push_back(service);
        }
    }
    if (!onWorker) StartNext();
}

void ServicesInitializer::StartNext() {
    while (!waiting.empty()) {
        const BackEnd service = waiting.front();
        waiting.pop_front();
        if (!service) {
            // Takes the empty handle out of initializingServices, which otherwise would not become
            // empty.
            HandleReport(service, InitializationStatus::Skipped);
            continue;
        }
        StartTimeout(service);
        if (service->IsAsyncInitializationEnabled()) return StartOnWorker(service);
        try {
            InitializeService(service);
        } catch (...) {
            FailWith(service, "");
        }
    }
}

void ServicesInitializer::StartOnWorker(const BackEnd& service) {
    try {
        service->PreInitialize();
    } catch (...) {
        FailWith(service, "");
        return StartNext();
    }
    onWorker = service;
    static std::atomic<int> tasks = 0;
    // The worker may outlast this object, so it only holds handles.
    std::thread([self = Ref<ServicesInitializer>(this), service, scheduler = Scheduler::Instance(),
                 task = ++tasks, work = Host::HoldVirtualClock()] {
        try {
            self->InitializeService(service);
        } catch (...) {
            if (self) self->FailWith(service, ToText(task));
        }
        if (!scheduler || !self) return;
        scheduler->CallMethodFromLoomThread(self, [self, service] {
            if (self->onWorker != service) return;  // this back end was too slow: the next one has started
            self->onWorker = nullptr;
            self->StartNext();
        });
    }).detach();
}

void ServicesInitializer::InitializeService(const BackEnd& service) {
    if (isConsentShouldBeSet) service->SetUserConsent(true);
    // Connected before Initialize, since the back end may report inside that call.
    service->OnServiceInitialized.Connect(this, &ServicesInitializer::HandleReport);
    service->Initialize();
}

void ServicesInitializer::FailWith(const BackEnd& service, std::string_view task) {
    std::string message = "unknown";
    try {
        // Rethrows the exception being handled to read its text, so FailWith may only be called
        // from a catch block; elsewhere this ends the program.
        throw;
    } catch (const std::exception& error) {
        message = error.what();
    } catch (...) {
    }
    HandleReport(service, InitializationStatus::Failed);
    CustomDebug::Log(Format("Task {0} Exception Message {1}", task, message));
}

void ServicesInitializer::StartTimeout(const BackEnd& service) {
    LaterInRealTime(this, TIME_LIMIT, [this, service] {
        {
            // Held over both the check and the report, so a worker can't report in between.
            // HandleReport locks again, so the lock must allow that on the same thread.
            std::lock_guard guard(serviceInitializationLock);
            if (std::ranges::find(initializingServices, service) == initializingServices.end()) return;
            Log::Error("{} didn't start in time; the game goes on without it", NameOf(service));
            HandleReport(service, InitializationStatus::Skipped);
        }
        // Only a back end that still occupies the worker holds up the others; after a synchronous
        // one the loop has already gone on.
        if (onWorker != service) return;
        onWorker = nullptr;
        StartNext();
    });
}

void ServicesInitializer::HandleReport(BackEnd service, InitializationStatus status) {
    std::lock_guard guard(serviceInitializationLock);
    const bool isFailed = status == InitializationStatus::Failed;
    if (isFailed) {
        isAnyServiceInitializationFailed = true;
        Log::Error("Service {0} initialized with status {1}", NameOf(service), status);
    }
    const bool isAvailable = !isFailed && status != InitializationStatus::Skipped;
    const auto known = std::ranges::find(availableServices, service);
    // Acts only on a change: a second Success does nothing here, while Failed after Success
    // removes the back end.
    if (isAvailable != (known != availableServices.end())) {
        if (isAvailable)
            availableServices.push_back(service);
        else
            availableServices.erase(known);
        AvailableServices_OnCollectionChanged(service, isAvailable);
    }
    std::erase(initializingServices, service);
    if (!initializingServices.empty()) return;
    // Skipped isn't a failure: Success and Skipped give Success, but a single Failed makes the
    // whole result Failed.
    const auto overall =
        isAnyServiceInitializationFailed ? InitializationStatus::Failed : InitializationStatus::Success;
    // The last report may come from a worker thread, so the callbacks go through the scheduler.
    Scheduler::Instance()->CallMethodFromLoomThread(this, [this, overall] {
        BeforeInitializationCallback(overall);
        onInitialized(overall);
        AfterInitializationCallback(overall);
    });
}
