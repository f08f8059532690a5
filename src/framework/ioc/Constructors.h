#pragma once
// Tells the container how to construct a class. A class with a default constructor needs nothing; any other
// lists its constructors:
//
//     class Archer : public Referable, public IArcher {
//     public:
//         Archer(Service<IBow> bow, std::vector<Service<IArrow>> arrows);
//         explicit Archer(Service<IBow> bow);
//         using Constructors = ConstructorList<Constructor<IBow, AllServicesOf<IArrow>>, Constructor<IBow>>;
//     };
//
// The container uses the constructor with the most parameters, among those whose services are all registered.
// Included by ServiceContainer.h.

#include <tuple>

template <class T>
struct AllServicesOf {};

template <class T>
struct ServiceArgument {
    static ServiceConstructor::Parameter Parameter() { return {ServiceType::Of<T>(), false}; }
    static Service<T> Get(IServiceProvider& provider) { return provider.GetService<T>(); }
};
template <class T>
struct ServiceArgument<AllServicesOf<T>> {
    static ServiceConstructor::Parameter Parameter() { return {ServiceType::Of<T>(), true}; }
    static std::vector<Service<T>> Get(IServiceProvider& provider) { return provider.GetServices<T>(); }
};

template <class... Parameters>
struct Constructor {
    template <class T>
    static ServiceConstructor For() {
        return {{ServiceArgument<Parameters>::Parameter()...},
                []([[maybe_unused]] IServiceProvider& provider) -> Service<Referable> {
                    // Braces evaluate the arguments from left to right.
                    std::tuple<decltype(ServiceArgument<Parameters>::Get(provider))...> arguments{
                        ServiceArgument<Parameters>::Get(provider)...};
                    return std::apply([](auto&... all) { return std::make_shared<T>(std::move(all)...); },
                                      arguments);
                }};
    }
};

template <class... All>
struct ConstructorList {
    template <class T>
    static std::vector<ServiceConstructor> For() {
        return {All::template For<T>()...};
    }
};

template <class T>
std::vector<ServiceConstructor> ConstructorsOf() {
    if constexpr (requires { typename T::Constructors; })
        return T::Constructors::template For<T>();
    else if constexpr (std::is_base_of_v<Referable, T> && !std::is_abstract_v<T> &&
                       std::is_default_constructible_v<T>)
        return {Constructor<>::For<T>()};
    else
        return {};
}

template <class T>
ServiceType ServiceType::Of() {
    return ServiceType(typeid(T), &ConstructorsOf<T>,
                       [](const Referable& object) { return dynamic_cast<const T*>(&object) != nullptr; });
}
