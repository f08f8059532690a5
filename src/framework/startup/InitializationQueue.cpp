/*
 * Turns a list of service classes into running, registered services, one at a time. Attach fills a
 * table of start orders, Add looks a class up there, and Apply sorts copies of the added services
 * into the queue. StartNext creates and starts the front one; the chain goes on from Complete,
 * from the time limit or after an exception. The callbacks and the timer share the entry's flags
 * hasReported and hasTimedOut, so that one service moves the queue on at most once.
 */
#include "framework/startup/InitializationQueue.h"

#include <algorithm>

#include "framework/ioc/Services.h"
#include "utils/BuildInfo.h"
#include "utils/CustomDebug.h"
#include "utils/Scheduler.h"

REGISTER(InitializationQueueConfiguration)
INIT_QUEUE_SERVICE(Scheduler, -250, IScheduler)  // here, as utils/Scheduler.cpp doesn't know the queue

// ---------------------------------------------------------------------------------------------- declarations

static auto& Attributes() {
    static std::vector<std::pair<const ClassInfo& (*)(), InitQueueServiceAttribute>> attributes;
    return attributes;
}

void InitQueueServiceAttribute::Attach(const ClassInfo& (*type)(), InitQueueServiceAttribute attribute) {
    Attributes().emplace_back(type, std::move(attribute));
}

// Searches the class itself, then its bases, so the nearest attribute wins: a subclass with its
// own Order of 3 ignores the -10 of its base. The result points into the table, where a later
// Attach can move it, so Add copies it.
const InitQueueServiceAttribute* InitQueueServiceAttribute::Of(const ClassInfo& type) {
    for (const ClassInfo* one = &type; one; one = one->base)
        for (const auto& [owner, attribute] : Attributes())
            if (&owner() == one) return &attribute;
    return nullptr;
}

// The pointer leads into the vector and is good only until the bindings change; null if the class
// has none.
const InitializationQueueConfiguration::ServiceBinding* InitializationQueueConfiguration::GetBinding(
    const std::string& serviceClass) const {
    auto found = std::ranges::find(serviceBindings, serviceClass, &ServiceBinding::serviceClass);
    return found == serviceBindings.end() ? nullptr : &*found;
}

void InitializationQueueConfiguration::RemoveBinding(const std::string& serviceClass) {
    if (const ServiceBinding* binding = GetBinding(serviceClass))
        serviceBindings.erase(serviceBindings.begin() + (binding - serviceBindings.data()));
}

void InitializationQueueConfiguration::AddBinding(const ServiceBinding& binding) {
    // Overwriting in place keeps the binding's position, which decides between services of equal
    // Order. A new binding without a class name is dropped.
    if (const ServiceBinding* known = GetBinding(binding.serviceClass))
        serviceBindings[std::size_t(known - serviceBindings.data())] = binding;
    else if (!binding.serviceClass.empty())
        serviceBindings.push_back(binding);
}

// ----------------------------------------------------------------------------------------------------- queue

static std::unique_ptr<InitializationQueue>& TheQueue() {
    static auto* queue = new std::unique_ptr<InitializationQueue>;  // outlives every static object
    return *queue;
}

InitializationQueue& InitializationQueue::Instance() {
    // The queue keeps a reference to the container of this moment, which Services::Reset deletes;
    // hence the queue must be reset first.
    if (!TheQueue()) TheQueue() = std::make_unique<InitializationQueue>(Services::Container());
    return *TheQueue();
}

void InitializationQueue::Reset() {
    TheQueue().reset();
}

InitializationQueue& InitializationQueue::SetOnComplete(std::function<void()> callback) {
    onComplete = std::move(callback);
    return *this;
}

InitializationQueue& InitializationQueue::SetOnError(IInitializableService::ErrorCallback callback) {
    onError = std::move(callback);
    return *this;
}

static SupportedPlarforms ThisPlatform() {
    switch (PlatformInfo::AndroidTarget()) {
        case AndroidTarget::GooglePlay:
            return SupportedPlarforms::Google;
        case AndroidTarget::Amazon:
            return SupportedPlarforms::Amazon;
        case AndroidTarget::Huawei:
            return SupportedPlarforms::Huawei;
        default:
            return SupportedPlarforms::None;
    }
}

void InitializationQueue::Apply(const InitializationQueueConfiguration& configuration) {
    for (const auto& binding : configuration.ServiceBindings()) {
        if (!Has(binding.supportedPlarforms, ThisPlatform())) continue;
        // Add throws for a class without an attribute; TryRun limits that to this binding, and the
        // others are still added.
        if (const ClassInfo* type = ClassInfo::Find(binding.serviceClass))
            TryRun("a service", [&] { Add(*type, binding.serviceBlueprint, binding.serviceAsset); });
        else
            CustomDebug::LogError("Type " + binding.serviceClass +
                                  " doesn't exists. Check your Initialization Queue Configurator");
    }
    Apply();
}

void InitializationQueue::Add(const ClassInfo& type, const Ref<SceneObject>& blueprint,
                              const Ref<SettingsAsset>& asset) {
    const InitQueueServiceAttribute* attribute = InitQueueServiceAttribute::Of(type);
    if (!attribute)
        throw std::invalid_argument("Type " + type.name +
                                    " must implement by InitQueueServiceAttribute attribute!");
    services.push_back({&type, *attribute, blueprint, asset, {}});
}

void InitializationQueue::Apply() {
    // The queue gets fresh copies, so the flags and objects of one run never end up in services,
    // and another Apply begins with all of them unreported.
    queue.clear();
    for (const InitializableService& service : services)
        queue.push_back(std::make_shared<InitializableService>(service));
    // Lowest Order first: -250 comes before -10, and -10 before 3. The sort must be stable, so
    // that equal orders start as they were added.
    std::ranges::stable_sort(queue, {}, [](const Entry& entry) { return entry->attribute.Order; });
    StartNext();
}

// Tries the container, the blueprint, the asset, the scene and at last a new object. A blueprint
// without a fitting component gives null without trying the rest, and StartNext then passes over
// the service.
Service<Referable> InitializationQueue::Create(const InitializableService& service) const {
    const ClassInfo& type = *service.serviceType;
    auto isOne = [&](const Referable& object) { return type.isInstance(object); };

    // Another service may have created it already.
    if (service.attribute.BindTo)
        for (const auto& known : defaultContainer.GetServices(service.attribute.BindTo))
            if (known && isOne(*known)) return known;

    const ClassInfo& component = ClassOf<Component>();
    if (service.serviceBlueprint) {
        if (Ref<SceneObject> object = Scene::Instantiate(service.serviceBlueprint))
            for (Component* one : object->Components())
                if (isOne(*one)) return one;
        return nullptr;
    }
    if (service.serviceAsset) return service.serviceAsset;
    if (type.IsA(component)) {
        for (const Ref<Component>& one : Scene::FindAll<Component>())
            if (isOne(*one)) return one;
        return Scene::Create(type.name)->Add(type);
    }
    return type.create ? std::shared_ptr<Referable>(type.create()) : nullptr;
}

void InitializationQueue::StartNext() {
    if (queue.empty()) {
        if (onComplete) TryRun("the callback after the initialization", onComplete);
        return;
    }
    const Entry entry = queue.front();
    queue.pop_front();
    // Create the service only when its turn comes, as an earlier service may have created it already.
    TryRun("making " + entry->serviceType->name, [&] { entry->registerable = Create(*entry); });
    if (!entry->registerable) return StartNext();
    started.push_back(entry);
    OnServicePreInit(entry->registerable);

    auto service = entry->registerable.As<IInitializableService>();
    // A service without InitializeService has nothing to wait for and is registered at once.
    if (!service) return Complete(entry);
    const Ref<InitializationQueue> self = this;  // the callbacks may be called after the queue is gone
    bool isStarted = TryRun("starting " + entry->serviceType->name, [&] {
        service->InitializeService(
            defaultContainer,
            [self, entry] {
                if (self) self->Complete(entry);
            },
            [self, entry](const Ref<Referable>& reporter, InitializationStatus status) {
                if (self) self->Fail(entry, reporter, status);
            });
    });
    // A report inside the call has already settled what comes next, even if the call threw
    // afterwards; going on here could start a second service.
    if (entry->hasReported) return;
    if (isStarted) return StartTimeout(entry);
    // Set before the callback, so that a report arriving after the exception is ignored. Unlike an
    // error given to Fail, an exception lets the queue go on.
    entry->hasReported = true;
    if (onError)
        TryRun("the callback for an initialization error",
               [&] { onError(entry->registerable, InitializationStatus::Skipped); });
    StartNext();
}

// Checks after 15 seconds. If the service is waiting for the player then, it gets another full
// period: a prompt closed at second 20 leaves it until second 30.
void InitializationQueue::StartTimeout(const Entry& entry) {
    LaterInRealTime(this, TIME_LIMIT, [this, entry] {
        if (entry->hasReported) return;
        auto service = entry->registerable.As<IInitializableService>();
        if (service && service->IsWaitingForPlayer()) return StartTimeout(entry);
        Log::Error("{} didn't start in time; the game goes on without it", entry->serviceType->name);
        // hasReported stays false, so a late Complete still registers the service, but this flag
        // keeps it from calling StartNext again.
        entry->hasTimedOut = true;
        StartNext();
    });
}

void InitializationQueue::Complete(const Entry& entry) {
    // Only the first report counts. Registering comes before StartNext, so the next service can
    // already request this one from the container.
    if (std::exchange(entry->hasReported, true)) return;
    TryRun("registering " + entry->serviceType->name, [&] { Register(entry); });
    OnServicePostInit();
    if (!entry->hasTimedOut) StartNext();
}

void InitializationQueue::Fail(const Entry& entry, const Ref<Referable>& service,
                               InitializationStatus status) {
    if (entry->hasReported) return;
    const bool isWarning = status == InitializationStatus::Warning;
    Log::Write(isWarning ? Log::Level::Warning : Log::Level::Error,
               Format("{} reports at its start: {}", entry->serviceType->name, status));
    if (onError) TryRun("the callback for an initialization error", [&] { onError(service, status); });
    // Complete needs hasReported to be still false, or it would return without registering; so the
    // flag is set only below.
    if (isWarning) return Complete(entry);
    // Without StartNext the remaining services stay in the queue. After a timeout the queue has
    // already moved on, so a late error stops nothing.
    entry->hasReported = true;
}

void InitializationQueue::Register(const Entry& entry) {
    const ServiceType& abstraction = entry->attribute.BindTo;
    if (!abstraction) return;
    // Create may have taken the object from the container; registering it again would list it
    // twice.
    for (const auto& known : defaultContainer.GetServices(abstraction))
        if (known == entry->registerable) return;
    CreateService(defaultContainer)
        .SetImplementationInstance(entry->registerable)
        .BindTo(abstraction)
        .AsSingleton();
}
