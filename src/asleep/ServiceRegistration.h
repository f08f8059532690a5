#pragma once
// Services registered in one call each, and a check of descriptions that were written by hand.

#include "framework/ioc/ServiceContainer.h"

// The container constructs the objects, or a factory makes them.
template <class T, class Abstraction>
void AddService(IServiceContainer& container, ServiceLifetime lifetime, ServiceFactory factory,
                ServiceBindingOptions options) {
    static_assert(std::is_base_of_v<Abstraction, T>);
    container.AddService({lifetime,
                          ServiceType::Of<T>(),
                          {{ServiceType::Of<Abstraction>(), options}},
                          {},
                          std::move(factory)});
}
template <class T, class Abstraction>
void AddTransientService(IServiceContainer& container, ServiceBindingOptions options = {},
                         ServiceFactory factory = {}) {
    AddService<T, Abstraction>(container, ServiceLifetime::Transient, std::move(factory), options);
}
template <class T, class Abstraction>
void AddScopedService(IServiceContainer& container, ServiceBindingOptions options = {},
                      ServiceFactory factory = {}) {
    AddService<T, Abstraction>(container, ServiceLifetime::Scoped, std::move(factory), options);
}
template <class T, class Abstraction>
void AddSingletonService(IServiceContainer& container, ServiceBindingOptions options = {},
                         ServiceFactory factory = {}) {
    AddService<T, Abstraction>(container, ServiceLifetime::Singleton, std::move(factory), options);
}
template <class T, class Abstraction>
void AddSingletonService(IServiceContainer& container, const Service<T>& instance,
                         ServiceBindingOptions options = {}) {
    static_assert(std::is_base_of_v<Abstraction, T>);
    container.AddService({ServiceLifetime::Singleton,
                          ServiceType::Of<T>(),
                          {{ServiceType::Of<Abstraction>(), options}},
                          instance,
                          {}});
}

// Raises an error for a service that could be registered, but never resolved as its description says.
void Validate(const ServiceDescriptor& descriptor);
