#include "dormant/ServiceRegistration.h"

void Validate(const ServiceDescriptor& descriptor) {
    const auto& [lifetime, type, bindings, instance, factory] = descriptor;
    if (!type) throw std::invalid_argument("ImplementationType");
    if (bindings.empty()) throw std::invalid_argument("Bindings is null or empty.");
    if (!instance && !factory && type.Constructors().empty())
        throw std::invalid_argument(Format("Cannot instantiate implementation type '{0}'.", type.Name()));
    if (!instance) return;

    if (!type.Accepts(*instance))
        throw std::logic_error(
            Format("A service type '{0}' is not assignable from service implementation type '{1}'.",
                   type.Name(), ServiceType::Of(*instance).Name()));
    if (factory)
        throw std::logic_error("Ambiguous between ImplementationInstance and ImplementationFactory.");
    if (lifetime != ServiceLifetime::Singleton)
        throw std::logic_error(
            "A service implementation defined by ImplementationInstance can only be a singleton.");
    for (const ServiceBinding& binding : bindings)
        if (!binding.Type.Accepts(*instance))
            throw std::logic_error(
                Format("A service of type '{0}' cannot be resolved by type '{1}'. Ensure the service of type "
                       "'{0}' inherits all required abstractions.",
                       type.Name(), binding.Type.Name()));
}
