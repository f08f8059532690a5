#pragma once
// Describes a service to the container: the lifetime of its objects, their class or how to create them, and
// the abstractions by which other code requests them.

#include <functional>
#include <memory>
#include <string>
#include <type_traits>
#include <typeindex>
#include <vector>

#include "engine/core/Class.h"
#include "engine/core/Ref.h"
#include "utils/TypeNameHelper.h"

class IServiceProvider;

ENUM(ServiceLifetime, Singleton = 0, Scoped = 1, Transient = 2)
FLAGS(ServiceBindingOptions, None = 0, Exclusive = 1, Default = 0)

// A handle to a service. It keeps objects alive that the container constructed; components and settings
// belong to the scene.
template <class T>
class Service : public Ref<T> {
public:
    Service() = default;
    Service(std::nullptr_t) {}
    Service(T* object) : Ref<T>(object) {}
    template <KindOf<T> U>
    Service(const Ref<U>& object) : Ref<T>(object) {}
    template <KindOf<T> U>
    Service(const std::shared_ptr<U>& object) : Ref<T>(object.get()), ownership(object) {}
    template <KindOf<T> U>
    Service(const Service<U>& other)
        : Ref<T>(static_cast<const Ref<U>&>(other)), ownership(other.ownership) {}

    // Casts the service to another type; empty if it doesn't have that type.
    template <class U>
    Service<U> As() const {
        Service<U> seen(Ref<T>::template As<U>());
        if (seen) seen.ownership = ownership;
        return seen;
    }

private:
    template <class U>
    friend class Service;
    std::shared_ptr<const void> ownership;
};

struct ServiceConstructor;

// Type information for the container: a key, the constructors, and an instance check.
class ServiceType {
public:
    ServiceType() = default;
    template <class T>
    static ServiceType Of();
    static ServiceType Of(const Referable& object) { return ServiceType(typeid(object), nullptr, nullptr); }

    std::string Name() const { return type ? TypeNameHelper::GetTypeDisplayName(*type) : ""; }
    std::type_index Key() const { return type ? *type : typeid(void); }
    // Empty if this type was made from an object.
    std::vector<ServiceConstructor> Constructors() const;
    // Whether the object is of this type, or of one that derives from it.
    bool Accepts(const Referable& object) const {
        return isInstance ? isInstance(object) : type && *type == typeid(object);
    }

    explicit operator bool() const { return type != nullptr; }
    friend bool operator==(const ServiceType& a, const ServiceType& b) { return a.Key() == b.Key(); }

private:
    using ListConstructors = std::vector<ServiceConstructor> (*)();
    using IsInstance = bool (*)(const Referable&);
    ServiceType(const std::type_info& type, ListConstructors constructors, IsInstance isInstance)
        : type(&type), constructors(constructors), isInstance(isInstance) {}

    const std::type_info* type = nullptr;
    ListConstructors constructors = nullptr;
    IsInstance isInstance = nullptr;
};

// A constructor of a service, and the services that it needs.
struct ServiceConstructor {
    struct Parameter {
        ServiceType type;
        bool isList = false;  // true: the constructor gets a list of all services of that type
        bool operator==(const Parameter&) const = default;
    };
    std::vector<Parameter> parameters;
    Service<Referable> (*create)(IServiceProvider& provider);
};

// Creates a service. Two factories are equal if one is a copy of the other.
class ServiceFactory {
public:
    ServiceFactory() = default;
    template <class F>
    requires std::is_invocable_v<F&, IServiceProvider&>
    ServiceFactory(F function) : function(std::make_shared<Function>(std::move(function))) {}

    Service<Referable> operator()(IServiceProvider& provider) const { return (*function)(provider); }
    explicit operator bool() const { return function != nullptr; }
    bool operator==(const ServiceFactory&) const = default;

private:
    using Function = std::function<Service<Referable>(IServiceProvider&)>;
    std::shared_ptr<const Function> function;
};

struct ServiceBinding {
    ServiceType Type;
    ServiceBindingOptions Options = ServiceBindingOptions::None;
    bool operator==(const ServiceBinding&) const = default;
};

// With neither an instance nor a factory the container constructs the implementation type.
struct ServiceDescriptor {
    ServiceLifetime Lifetime = ServiceLifetime::Singleton;
    ServiceType ImplementationType;
    std::vector<ServiceBinding> Bindings;
    Service<Referable> ImplementationInstance;
    ServiceFactory ImplementationFactory;
    bool operator==(const ServiceDescriptor&) const = default;
};
