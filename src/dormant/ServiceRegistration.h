/*
 * Fills a ServiceDescriptor from template arguments and hands it to the container. T is the class
 * that implements the service, and Abstraction is the one it is bound under. The wrappers with a
 * factory parameter only fix the lifetime and pass the rest to AddService, while the overload that
 * takes an instance builds its descriptor itself.
 */
#pragma once
// Registers a service in one call, and checks service descriptors that were written by hand.

#include "framework/ioc/ServiceContainer.h"

// Without a factory, the container constructs the service.
template <class T, class Abstraction>
void AddService(IServiceContainer& container, ServiceLifetime lifetime, ServiceFactory factory,
                ServiceBindingOptions options) {
    // Stops the build if T isn't derived from Abstraction; T may also be Abstraction itself.
    static_assert(std::is_base_of_v<Abstraction, T>);
    // The fields go by position: lifetime, implementing type, bindings, instance, factory. The
    // instance stays empty here.
    container.AddService({lifetime,
                          ServiceType::Of<T>(),
                          {{ServiceType::Of<Abstraction>(), options}},
                          {},
                          std::move(factory)});
}
template <class T, class Abstraction>
void AddTransientService(IServiceContainer& container, ServiceBindingOptions options = {},
                         ServiceFactory factory = {}) {
    // Options come before the factory in this signature, but after it in AddService.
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
    // This overload bypasses AddService, so it has to repeat the check.
    static_assert(std::is_base_of_v<Abstraction, T>);
    container.AddService({ServiceLifetime::Singleton,
                          ServiceType::Of<T>(),
                          {{ServiceType::Of<Abstraction>(), options}},
                          instance,
                          {}});
}

// Throws if the service could be registered, but not resolved as described.
void Validate(const ServiceDescriptor& descriptor);
