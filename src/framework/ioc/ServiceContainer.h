#pragma once
// The service container (dependency injection). Services are registered under abstractions, by which other
// code requests them, and are created on the first request. If a service is missing, the handle is empty;
// only the GetRequired functions throw. Thread-safe.

#include <atomic>
#include <mutex>
#include <unordered_map>

#include "framework/ioc/ServiceDescriptor.h"

class ServiceContainer;
class ServiceScope;
struct ServiceEntity;

class IServiceProvider {
public:
    virtual ~IServiceProvider() = default;

    // Returns the service that was registered last for exactly this type, or an empty handle.
    virtual Service<Referable> GetService(const ServiceType& type) = 0;
    // Returns all services registered for exactly this type, in the order of registration.
    virtual std::vector<Service<Referable>> GetServices(const ServiceType& type) = 0;

    Service<Referable> GetRequiredService(const ServiceType& type);
    std::vector<Service<Referable>> GetRequiredServices(const ServiceType& type);
    template <class T>
    Service<T> GetService() {
        return GetService(ServiceType::Of<T>()).template As<T>();
    }
    template <class T>
    Service<T> GetRequiredService() {
        return GetRequiredService(ServiceType::Of<T>()).template As<T>();
    }
    template <class T>
    std::vector<Service<T>> GetServices() {
        return AllAs<T>(GetServices(ServiceType::Of<T>()));
    }
    template <class T>
    std::vector<Service<T>> GetRequiredServices() {
        return AllAs<T>(GetRequiredServices(ServiceType::Of<T>()));
    }

private:
    template <class T>
    static std::vector<Service<T>> AllAs(const std::vector<Service<Referable>>& services) {
        std::vector<Service<T>> all;
        for (const Service<Referable>& one : services) all.push_back(one.As<T>());
        return all;
    }
};

class IServiceContainer : public IServiceProvider {
public:
    virtual int Count() const = 0;  // number of implementation types, including 3 for the container itself
    // Throws, and changes nothing, if the implementation type is already registered or an exclusive binding
    // forbids the new one.
    virtual void AddService(const ServiceDescriptor& descriptor) = 0;
    // The descriptor must equal the registered one. Returns false if the service isn't registered.
    virtual bool RemoveService(const ServiceDescriptor& descriptor) = 0;
};

class IServiceScopeFactory {
public:
    virtual ~IServiceScopeFactory() = default;
    virtual std::shared_ptr<ServiceScope> CreateScope() = 0;
};

// A service that has to clean up. The container calls Dispose for the objects that it created and kept.
class IDisposable {
public:
    virtual ~IDisposable() = default;
    virtual void Dispose() = 0;
};

struct ServiceContainerOptions {
    bool CaptureDisposableTransientServices = false;
    bool AllowToInjectDefaults = false;  // constructors get empty handles for unregistered services
};

// A scope has its own objects of scoped services. Singletons belong to the container's root scope.
class ServiceScope : public Referable, public IServiceProvider {
public:
    explicit ServiceScope(::ServiceContainer& container);
    ~ServiceScope() override { Dispose(); }

    Service<Referable> GetService(const ServiceType& type) override;
    std::vector<Service<Referable>> GetServices(const ServiceType& type) override;
    using IServiceProvider::GetService, IServiceProvider::GetServices;

    IServiceContainer& ServiceContainer() const;
    void Dispose();  // disposes of the created services, the newest first

private:
    friend class ::ServiceContainer;
    void ThrowIfDisposed() const;
    template <class Make>
    Service<Referable> GetOrCreate(const ServiceType& key, Make make);
    void CaptureDisposable(const Service<Referable>& service);

    Ref<::ServiceContainer> container;
    std::recursive_mutex lock;  // recursive: a service may request others while it is constructed
    std::unordered_map<std::type_index, Service<Referable>> resolvedServices;
    std::vector<Service<Referable>> createdServices;  // in order of creation
    std::atomic<bool> isDisposed = false;
};

class ServiceContainer final : public Referable, public IServiceContainer, public IServiceScopeFactory {
public:
    explicit ServiceContainer(const ServiceContainerOptions& options = {});
    ~ServiceContainer() override { Dispose(); }

    int Count() const override;
    void AddService(const ServiceDescriptor& descriptor) override;
    bool RemoveService(const ServiceDescriptor& descriptor) override;
    Service<Referable> GetService(const ServiceType& type) override;
    std::vector<Service<Referable>> GetServices(const ServiceType& type) override;
    using IServiceProvider::GetService, IServiceProvider::GetServices;
    std::shared_ptr<ServiceScope> CreateScope() override;
    void Dispose();

private:
    friend class ServiceScope;
    using Entity = std::shared_ptr<ServiceEntity>;
    using Entities = std::vector<Entity>;
    class CallSiteChain;
    using CallSite = std::function<Service<Referable>(ServiceScope&)>;

    void ThrowIfDisposed() const;
    // The list is never changed, only replaced, as other threads may be reading it.
    std::shared_ptr<const Entities> EntitiesOf(const ServiceType& abstraction) const;
    Service<Referable> Resolve(const Entity& entity, ServiceScope& scope);

    // Returns the function that creates the service's object. It is chosen once per service.
    const CallSite& GetCallSite(ServiceEntity& entity, CallSiteChain& chain);
    CallSite CreateConstructorCallSite(const ServiceType& type, CallSiteChain& chain);
    bool CanResolve(const ServiceConstructor::Parameter& parameter, CallSiteChain& chain);
    CallSite ApplyLifetime(CallSite make, const ServiceEntity& entity);

    const ServiceContainerOptions options;
    mutable std::mutex registrationLock;
    std::unordered_map<std::type_index, Entity> implementations;
    std::unordered_map<std::type_index, std::shared_ptr<const Entities>> bindings;
    std::recursive_mutex callSitesLock;
    std::atomic<bool> isDisposed = false;
    ServiceScope rootScope;
};

#include "framework/ioc/Constructors.h"
