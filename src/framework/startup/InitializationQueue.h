#pragma once
// Starts the game's services one after another, by their order, and registers each one that has started. If a
// service throws or doesn't report in time, this is logged, and the next one starts. Only a service that
// reports an error stops the start, on purpose.

#include <deque>

#include "framework/startup/InitializableService.h"
#include "utils/AssetBackedSingleton.h"

FLAGS(SupportedPlarforms, None = 0, iOS = 1, Google = 2, Huawei = 4, Amazon = 8, WebGl = 16, All = 31)

// assets/settings/InitializationQueueConfiguration.json: which services run, and on which stores.
class InitializationQueueConfiguration : public AssetBackedSingleton<InitializationQueueConfiguration> {
public:
    FIELDS(InitializationQueueConfiguration, AssetBackedSingleton<InitializationQueueConfiguration>,
           serviceBindings)

    struct ServiceBinding {
        RECORD(ServiceBinding, serviceClass, serviceBlueprint, serviceAsset, supportedPlarforms)
        std::string serviceClass;
        Ref<SceneObject> serviceBlueprint;  // has the service as a component
        Ref<SettingsAsset> serviceAsset;    // is the service itself
        SupportedPlarforms supportedPlarforms = SupportedPlarforms::All;
    };
    const std::vector<ServiceBinding>& ServiceBindings() const { return serviceBindings; }
    const ServiceBinding* GetBinding(const std::string& serviceClass) const;
    void RemoveBinding(const std::string& serviceClass);
    void AddBinding(const ServiceBinding& binding);  // replaces the one of the same class

private:
    std::vector<ServiceBinding> serviceBindings;
};

class InitializationQueue : public Referable {
public:
    static constexpr float TIME_LIMIT = 15;  // real seconds for a service to start

    static InitializationQueue& Instance();
    static void Reset();  // the next Instance is a new queue; call this before Services::Reset
    explicit InitializationQueue(IServiceContainer& container) : defaultContainer(container) {}

    template <class T>
    InitializationQueue& AddService(const Ref<SceneObject>& blueprint = {},
                                    const Ref<SettingsAsset>& asset = {}) {
        Add(ClassOf<T>(), blueprint, asset);
        return *this;
    }
    void Apply(const InitializationQueueConfiguration& configuration);
    void Apply();  // starts the services that were added
    InitializationQueue& SetOnComplete(std::function<void()> callback);
    InitializationQueue& SetOnError(IInitializableService::ErrorCallback callback);
    int ServicesCount() const { return int(services.size()); }

    Event<Ref<Referable>> OnServicePreInit;
    Event<> OnServicePostInit;  // the service has started and is registered

private:
    struct InitializableService {
        const ClassInfo* serviceType;
        InitQueueServiceAttribute attribute;
        Ref<SceneObject> serviceBlueprint;
        Ref<SettingsAsset> serviceAsset;
        Service<Referable> registerable;  // the service, once it has been created
        bool hasReported = false;
        bool hasTimedOut = false;  // too slow: the next services didn't wait for it
    };
    using Entry = std::shared_ptr<InitializableService>;

    void Add(const ClassInfo& type, const Ref<SceneObject>& blueprint, const Ref<SettingsAsset>& asset);
    Service<Referable> Create(const InitializableService& service) const;
    void StartNext();
    void StartTimeout(const Entry& entry);
    void Complete(const Entry& entry);
    void Fail(const Entry& entry, const Ref<Referable>& service, InitializationStatus status);
    void Register(const Entry& entry);

    IServiceContainer& defaultContainer;
    std::vector<InitializableService> services;
    std::deque<Entry> queue;
    std::vector<Entry> started;  // keeps services alive that aren't in the container
    std::function<void()> onComplete;
    IInitializableService::ErrorCallback onError;
};
