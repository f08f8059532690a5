#pragma once
// Builds service descriptors with chained calls, and registers them in the container:
//
//     CreateService<Archer>(container).BindTo<IArcher>().AsSingleton();

#include "engine/scene/Resources.h"
#include "framework/ioc/ServiceContainer.h"

// T: the implementation. Self: the derived class, which the chained calls return.
template <class T, class Self>
class FluentDescriptorBase {
public:
    explicit FluentDescriptorBase(IServiceContainer& container) : container(&container) {}

    Self& SetLifetime(ServiceLifetime lifetime) {
        descriptor.Lifetime = lifetime;
        return static_cast<Self&>(*this);
    }
    Self& BindTo(const ServiceType& abstraction,
                 ServiceBindingOptions options = ServiceBindingOptions::None) {
        descriptor.Bindings.push_back({abstraction, options});
        return static_cast<Self&>(*this);
    }
    template <class Abstraction>
    Self& BindTo(ServiceBindingOptions options = ServiceBindingOptions::None) {
        static_assert(std::is_same_v<T, Referable> || std::is_base_of_v<Abstraction, T>);
        return BindTo(ServiceType::Of<Abstraction>(), options);
    }
    Self& SetImplementationInstance(const Service<T>& instance) {
        descriptor.ImplementationInstance = instance;
        return static_cast<Self&>(*this);
    }
    Self& SetImplementationFactory(ServiceFactory factory) {
        descriptor.ImplementationFactory = std::move(factory);
        return static_cast<Self&>(*this);
    }

    // Returns the descriptor without registering it.
    ServiceDescriptor Build() const {
        ServiceDescriptor built = descriptor;
        if (built.ImplementationType) return built;
        if constexpr (!std::is_same_v<T, Referable>)
            built.ImplementationType = ServiceType::Of<T>();
        else if (built.ImplementationInstance)
            built.ImplementationType = ServiceType::Of(*built.ImplementationInstance);
        return built;
    }
    void Apply() const { container->AddService(Build()); }
    void AsTransient() { SetLifetime(ServiceLifetime::Transient).Apply(); }
    void AsScoped() { SetLifetime(ServiceLifetime::Scoped).Apply(); }
    void AsSingleton() { SetLifetime(ServiceLifetime::Singleton).Apply(); }

protected:
    ServiceDescriptor descriptor;

private:
    IServiceContainer* container;
};

// Without T, the implementation type is the one set by SetImplementationType, or that of the instance.
template <class T = Referable>
class ServiceFluentDescriptor : public FluentDescriptorBase<T, ServiceFluentDescriptor<T>> {
public:
    using FluentDescriptorBase<T, ServiceFluentDescriptor<T>>::FluentDescriptorBase;

    ServiceFluentDescriptor& SetImplementationType(const ServiceType& type)
    requires std::is_same_v<T, Referable>
    {
        this->descriptor.ImplementationType = type;
        return *this;
    }
    template <class Implementation>
    ServiceFluentDescriptor& SetImplementationType()
    requires std::is_same_v<T, Referable>
    {
        return SetImplementationType(ServiceType::Of<Implementation>());
    }
};

// A service that is a component on a blueprint, or a settings asset.
template <class T>
class LoomFluentDescriptor : public FluentDescriptorBase<T, LoomFluentDescriptor<T>> {
public:
    explicit LoomFluentDescriptor(IServiceContainer& container)
        : FluentDescriptorBase<T, LoomFluentDescriptor<T>>(container) {
        this->SetImplementationFactory(
            [resource = resource](IServiceProvider&) { return resource->Create(); });
    }

    LoomFluentDescriptor& SetPathToResource(std::string path) {
        resource->path = std::move(path);
        return *this;
    }
    LoomFluentDescriptor& SetReferenceToResource(const Ref<T>& reference) {
        resource->reference = reference;
        return *this;
    }
    LoomFluentDescriptor& SetKeepReferenceToResource(bool keep) {
        resource->shouldKeepReference = keep;
        return *this;
    }
    // true: each service is a new copy of the resource; false: the resource itself is the service.
    LoomFluentDescriptor& SetInstantiateOnDemand(bool instantiate) {
        resource->shouldInstantiate = instantiate;
        return *this;
    }
    LoomFluentDescriptor& SetUseInstance() { return this->SetImplementationFactory({}); }

private:
    struct Resource {
        std::string path;
        Ref<T> reference;
        bool shouldKeepReference = false, shouldInstantiate = true;

        Service<Referable> Create() {
            constexpr bool isSettings = std::is_base_of_v<SettingsAsset, T>;
            Ref<T> original = reference;
            if (!original) {
                if constexpr (isSettings)
                    original = Resources::Settings<T>(path);
                else
                    original = Resources::Blueprint<T>(path);
                if (shouldKeepReference) reference = original;
            }
            if (!original || !shouldInstantiate) return original;
            if constexpr (isSettings) {
                auto copy = std::make_shared<T>();
                ClassOf<T>().Copy(copy.get(), original.Get(), {});
                return copy;
            } else {
                return Scene::Instantiate(original);
            }
        }
    };
    std::shared_ptr<Resource> resource = std::make_shared<Resource>();
};

inline ServiceFluentDescriptor<> CreateService(IServiceContainer& container) {
    return ServiceFluentDescriptor<>(container);
}
template <class T>
ServiceFluentDescriptor<T> CreateService(IServiceContainer& container) {
    return ServiceFluentDescriptor<T>(container);
}
template <class T>
LoomFluentDescriptor<T> CreateLoomService(IServiceContainer& container) {
    return LoomFluentDescriptor<T>(container);
}
