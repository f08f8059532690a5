#include "framework/ioc/ServiceContainer.h"

#include <algorithm>

#include "engine/core/Log.h"

struct ServiceEntity : ServiceDescriptor {
    std::function<Service<Referable>(ServiceScope&)> callSite;  // empty until it is first needed
};

std::vector<ServiceConstructor> ServiceType::Constructors() const {
    return constructors ? constructors() : std::vector<ServiceConstructor>();
}

// ------------------------------------------------------------------------------------------------ providers

Service<Referable> IServiceProvider::GetRequiredService(const ServiceType& type) {
    if (Service<Referable> service = GetService(type); service && type.Accepts(*service)) return service;
    throw std::logic_error(Format("There is no service of type '{0}'.", type.Name()));
}

std::vector<Service<Referable>> IServiceProvider::GetRequiredServices(const ServiceType& type) {
    std::vector<Service<Referable>> services = GetServices(type);
    if (services.empty()) throw std::logic_error(Format("There is no service of type '{0}'.", type.Name()));
    return services;
}

// ---------------------------------------------------------------------------------------------------- scope

ServiceScope::ServiceScope(::ServiceContainer& container) : container(&container) {}

IServiceContainer& ServiceScope::ServiceContainer() const {
    return *container;
}

void ServiceScope::ThrowIfDisposed() const {
    if (isDisposed) throw std::logic_error("IServiceProvider was used after Dispose.");
}

Service<Referable> ServiceScope::GetService(const ServiceType& type) {
    ThrowIfDisposed();
    container->ThrowIfDisposed();
    auto entities = container->EntitiesOf(type);
    return entities ? container->Resolve(entities->back(), *this) : nullptr;
}

std::vector<Service<Referable>> ServiceScope::GetServices(const ServiceType& type) {
    ThrowIfDisposed();
    container->ThrowIfDisposed();
    std::vector<Service<Referable>> services;
    if (auto entities = container->EntitiesOf(type))
        for (const auto& entity : *entities) services.push_back(container->Resolve(entity, *this));
    return services;
}

template <class Make>
Service<Referable> ServiceScope::GetOrCreate(const ServiceType& key, Make make) {
    std::lock_guard guard(lock);
    ThrowIfDisposed();
    if (auto found = resolvedServices.find(key.Key()); found != resolvedServices.end()) return found->second;
    Service<Referable> service = make();
    createdServices.push_back(service);
    return resolvedServices[key.Key()] = service;
}

void ServiceScope::CaptureDisposable(const Service<Referable>& service) {
    if (!service.As<IDisposable>()) return;
    std::lock_guard guard(lock);
    createdServices.push_back(service);
}

void ServiceScope::Dispose() {
    std::lock_guard guard(lock);
    if (isDisposed.exchange(true)) return;
    resolvedServices.clear();
    while (!createdServices.empty()) {
        Service<Referable> last = std::move(createdServices.back());
        createdServices.pop_back();
        if (auto disposable = last.As<IDisposable>())
            TryRun("disposing of a service", [&] { disposable->Dispose(); });
    }
}

// ------------------------------------------------------------------------------------------------ container

ServiceContainer::ServiceContainer(const ServiceContainerOptions& options)
    : options(options), rootScope(*this) {
    for (const ServiceType& self : {ServiceType::Of<IServiceProvider>(), ServiceType::Of<IServiceContainer>(),
                                    ServiceType::Of<IServiceScopeFactory>()})
        AddService({ServiceLifetime::Singleton, self, {{self}}, this, {}});
}

void ServiceContainer::ThrowIfDisposed() const {
    if (isDisposed) throw std::logic_error("IServiceContainer was used after Dispose.");
}

int ServiceContainer::Count() const {
    std::lock_guard guard(registrationLock);
    return int(implementations.size());
}

void ServiceContainer::AddService(const ServiceDescriptor& descriptor) {
    ThrowIfDisposed();
    const ServiceType& type = descriptor.ImplementationType;
    if (!type) throw std::invalid_argument("A service needs an implementation type.");
    auto entity = std::make_shared<ServiceEntity>(ServiceEntity{descriptor, {}});

    std::lock_guard guard(registrationLock);
    if (implementations.contains(type.Key()))
        throw std::logic_error(
            Format("Unable to add a new service of type '{0}'. The service container "
                   "already contains a service with the same type.",
                   type.Name()));
    // Check all bindings before storing any.
    std::vector<std::shared_ptr<const Entities>> changed;
    for (const ServiceBinding& binding : descriptor.Bindings) {
        auto entities = std::make_shared<Entities>();
        if (auto found = bindings.find(binding.Type.Key()); found != bindings.end())
            *entities = *found->second;
        if (!entities->empty()) {
            auto isExclusive = [&](const ServiceBinding& other) {
                return other.Type == binding.Type && Has(other.Options, ServiceBindingOptions::Exclusive);
            };
            if (std::ranges::any_of(entities->front()->Bindings, isExclusive))
                throw std::logic_error(
                    Format("Unable to make a binding between a service of type '{0}' and a service "
                           "abstraction of type '{1}' because the abstraction is already reserved by another "
                           "service and marked as exclusive.",
                           type.Name(), binding.Type.Name()));
            if (Has(binding.Options, ServiceBindingOptions::Exclusive))
                throw std::logic_error(
                    Format("Unable to make an exclusive binding between a service of type '{0}' and a "
                           "service abstraction of type '{1}' because the abstraction is already reserved by "
                           "other services.",
                           type.Name(), binding.Type.Name()));
        }
        entities->push_back(entity);
        changed.push_back(entities);
    }
    for (std::size_t i = 0; i < changed.size(); ++i) bindings[descriptor.Bindings[i].Type.Key()] = changed[i];
    implementations[type.Key()] = entity;
}

bool ServiceContainer::RemoveService(const ServiceDescriptor& descriptor) {
    ThrowIfDisposed();
    std::lock_guard guard(registrationLock);
    auto found = implementations.find(descriptor.ImplementationType.Key());
    if (found == implementations.end() || !(*found->second == descriptor)) return false;
    for (const ServiceBinding& binding : descriptor.Bindings) {
        auto bound = bindings.find(binding.Type.Key());
        if (bound == bindings.end()) continue;
        auto entities = std::make_shared<Entities>(*bound->second);
        std::erase(*entities, found->second);
        if (entities->empty())
            bindings.erase(bound);
        else
            bound->second = entities;
    }
    implementations.erase(found);
    return true;
}

std::shared_ptr<const ServiceContainer::Entities> ServiceContainer::EntitiesOf(
    const ServiceType& abstraction) const {
    std::lock_guard guard(registrationLock);
    auto found = bindings.find(abstraction.Key());
    return found == bindings.end() ? nullptr : found->second;
}

Service<Referable> ServiceContainer::GetService(const ServiceType& type) {
    ThrowIfDisposed();
    return rootScope.GetService(type);
}

std::vector<Service<Referable>> ServiceContainer::GetServices(const ServiceType& type) {
    ThrowIfDisposed();
    return rootScope.GetServices(type);
}

std::shared_ptr<ServiceScope> ServiceContainer::CreateScope() {
    ThrowIfDisposed();
    return std::make_shared<ServiceScope>(*this);
}

void ServiceContainer::Dispose() {
    isDisposed = true;
    rootScope.Dispose();
}

// ----------------------------------------------------------------------------------------------- call sites

// The classes whose constructors are being chosen: detects circular dependencies.
class ServiceContainer::CallSiteChain {
public:
    void Add(const ServiceType& type) {
        if (std::ranges::find(types, type) != types.end()) {
            std::string message =
                Format("A circular dependency was detected for the service of type '{0}'.\n", type.Name());
            for (const ServiceType& one : types) message += one.Name() + " ->\n";
            throw std::logic_error(message + type.Name());
        }
        types.push_back(type);
    }
    void Remove(const ServiceType& type) { std::erase(types, type); }

private:
    std::vector<ServiceType> types;
};

namespace {
// The services that are being created on this thread. Detects circular dependencies between factories, which
// don't declare what they need.
class CircularDependencyGuard {
public:
    explicit CircularDependencyGuard(const ServiceEntity& entity) {
        if (std::ranges::find(all, &entity) != all.end())
            throw std::logic_error(Format("A circular dependency was detected for the service of type '{0}'.",
                                          entity.ImplementationType.Name()));
        all.push_back(&entity);
    }
    ~CircularDependencyGuard() { all.pop_back(); }
    CircularDependencyGuard(const CircularDependencyGuard&) = delete;

private:
    static thread_local std::vector<const ServiceEntity*> all;
};
thread_local std::vector<const ServiceEntity*> CircularDependencyGuard::all;
}  // namespace

Service<Referable> ServiceContainer::Resolve(const Entity& entity, ServiceScope& scope) {
    const CircularDependencyGuard dependencyGuard(*entity);
    CallSite callSite;
    {
        std::lock_guard guard(callSitesLock);
        CallSiteChain chain;
        callSite = GetCallSite(*entity, chain);
    }
    return callSite(scope);
}

const ServiceContainer::CallSite& ServiceContainer::GetCallSite(ServiceEntity& entity, CallSiteChain& chain) {
    if (entity.callSite) return entity.callSite;
    if (entity.ImplementationInstance.GetObjectId())  // a destroyed instance isn't created again
        entity.callSite = [instance = entity.ImplementationInstance](ServiceScope&) { return instance; };
    else if (entity.ImplementationFactory)
        entity.callSite = ApplyLifetime(entity.ImplementationFactory, entity);
    else
        entity.callSite = ApplyLifetime(CreateConstructorCallSite(entity.ImplementationType, chain), entity);
    return entity.callSite;
}

static std::string Signature(const ServiceType& type, const ServiceConstructor& constructor) {
    std::vector<std::string> parameters;
    for (const auto& parameter : constructor.parameters)
        parameters.push_back(parameter.type.Name() + (parameter.isList ? "..." : ""));
    return type.Name() + "(" + Join(parameters, ", ") + ")";
}

ServiceContainer::CallSite ServiceContainer::CreateConstructorCallSite(const ServiceType& type,
                                                                       CallSiteChain& chain) {
    std::vector<ServiceConstructor> constructors = type.Constructors();
    if (constructors.empty())
        throw std::logic_error(
            Format("A suitable constructor for type '{0}' could not be located. Ensure the "
                   "type is concrete and services are registered for all parameters of a "
                   "public constructor.",
                   type.Name()));
    std::ranges::stable_sort(constructors, std::greater(),
                             [](const ServiceConstructor& one) { return one.parameters.size(); });

    chain.Add(type);
    const ServiceConstructor* chosen = nullptr;
    for (const ServiceConstructor& constructor : constructors) {
        // CanResolve is needed even with AllowToInjectDefaults: it detects circular dependencies.
        bool isUsable = true;
        for (const auto& parameter : constructor.parameters)
            if (!CanResolve(parameter, chain) && !options.AllowToInjectDefaults) {
                isUsable = false;
                break;
            }
        if (!isUsable) continue;
        if (!chosen) {
            chosen = &constructor;
            continue;
        }
        for (const auto& parameter : constructor.parameters)
            if (std::ranges::find(chosen->parameters, parameter) == chosen->parameters.end())
                throw std::logic_error(Format(
                    "Unable to activate type '{0}'. The following constructors are ambiguous:\n{1}\n{2}",
                    type.Name(), Signature(type, *chosen), Signature(type, constructor)));
    }
    if (!chosen)
        throw std::logic_error(
            Format("No constructor for type '{0}' can be instantiated using services from "
                   "the service container and default values.",
                   type.Name()));
    chain.Remove(type);
    return chosen->create;
}

bool ServiceContainer::CanResolve(const ServiceConstructor::Parameter& parameter, CallSiteChain& chain) {
    auto entities = EntitiesOf(parameter.type);
    if (!entities) return false;
    if (!parameter.isList)
        GetCallSite(*entities->back(), chain);
    else
        for (const Entity& entity : *entities) GetCallSite(*entity, chain);
    return true;
}

ServiceContainer::CallSite ServiceContainer::ApplyLifetime(CallSite make, const ServiceEntity& entity) {
    switch (entity.Lifetime) {
        case ServiceLifetime::Singleton:
            return [this, key = entity.ImplementationType, make](ServiceScope&) {
                return rootScope.GetOrCreate(key, [&] { return make(rootScope); });
            };
        case ServiceLifetime::Scoped:
            return [key = entity.ImplementationType, make](ServiceScope& scope) {
                return scope.GetOrCreate(key, [&] { return make(scope); });
            };
        case ServiceLifetime::Transient:
            return [this, make](ServiceScope& scope) {
                Service<Referable> service = make(scope);
                if (options.CaptureDisposableTransientServices) scope.CaptureDisposable(service);
                return service;
            };
    }
    throw std::out_of_range("descriptorLifetime");
}
