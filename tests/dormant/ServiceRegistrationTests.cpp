/*
 * Checks the short functions that register a service in a container, and the validation of the
 * descriptors that describe one. The first test registers IBow several times in the same
 * container, where the latest registration answers, and so goes through transient, scoped and
 * singleton lifetimes. The second passes Validate two sound descriptors and then a table of broken
 * ones, comparing part of each message.
 */
#include "dormant/ServiceRegistration.h"

#include <gmock/gmock.h>

using testing::HasSubstr;
using testing::ThrowsMessage;

namespace {

class IBow {
public:
    virtual ~IBow() = default;
    int arrows = 0;
};
class LongBow : public Referable, public IBow {};
class ShortBow : public Referable, public IBow {};
class Quiver : public Referable {};
// Has no default constructor, so a container can't make one by itself: it needs a factory or a
// finished instance.
class Strung : public Referable, public IBow {
public:
    explicit Strung(int arrows) { this->arrows = arrows; }
};

}  // namespace

TEST(ServiceRegistration, OneCallRegistersAServiceOfAnyLifetime) {
    ServiceContainer container;
    AddTransientService<LongBow, IBow>(container);
    EXPECT_NE(container.GetService<IBow>(), container.GetService<IBow>());

    AddScopedService<ShortBow, IBow>(container);
    EXPECT_EQ(container.GetService<IBow>(), container.GetService<IBow>());
    // Within one scope the bow is shared, but a new scope makes its own.
    EXPECT_NE(container.GetService<IBow>(), container.CreateScope()->GetService<IBow>());

    AddSingletonService<Strung, IBow>(container, ServiceBindingOptions::None,
                                      [](IServiceProvider&) { return std::make_shared<Strung>(12); });
    EXPECT_EQ(container.GetService<IBow>()->arrows, 12);

    ServiceContainer other;
    const auto mine = std::make_shared<Strung>(3);
    // Exclusive turns a later registration for IBow into an error, where the container above let
    // it replace the earlier one.
    AddSingletonService<Strung, IBow>(other, Service<Strung>(mine), ServiceBindingOptions::Exclusive);
    EXPECT_EQ(other.GetService<IBow>()->arrows, 3);
    EXPECT_THROW((AddTransientService<LongBow, IBow>(other)), std::logic_error);
}

TEST(ServiceRegistration, ValidateReportsInvalidDescriptors) {
    const ServiceType longBow = ServiceType::Of<LongBow>(), bow = ServiceType::Of<IBow>();
    const Service<Referable> one = std::make_shared<LongBow>(), quiver = std::make_shared<Quiver>();
    const ServiceFactory factory = [&](IServiceProvider&) { return one; };
    const auto single = ServiceLifetime::Singleton;
    EXPECT_NO_THROW(Validate({single, longBow, {{bow}}, one, {}}));
    // The factory makes up for the missing default constructor. The same descriptor without it is
    // among the broken ones below.
    EXPECT_NO_THROW(Validate({single, ServiceType::Of<Strung>(), {{bow}}, {}, factory}));

    // The parts of a descriptor are lifetime, implementation type, bindings, instance and factory.
    // An instance must fit the implementation type, the type must fit its bindings, and an
    // instance and a factory exclude each other. A finished instance is also limited to
    // singletons, since a scoped service needs a new object for each scope.
    const std::pair<ServiceDescriptor, const char*> cases[] = {
        {{single, {}, {{bow}}, {}, {}}, "ImplementationType"},
        {{single, longBow, {}, {}, {}}, "Bindings is null or empty."},
        {{single, ServiceType::Of<Strung>(), {{bow}}, {}, {}}, "Cannot instantiate implementation type"},
        {{single, longBow, {{bow}}, quiver, {}},
         "is not assignable from service implementation type 'Quiver'"},
        {{single, longBow, {{bow}}, one, factory}, "Ambiguous between"},
        {{ServiceLifetime::Scoped, longBow, {{bow}}, one, {}}, "can only be a singleton"},
        {{single, ServiceType::Of<Quiver>(), {{bow}}, quiver, {}}, "cannot be resolved by type 'IBow'"},
    };
    for (const auto& [descriptor, message] : cases)
        EXPECT_THAT([&] { Validate(descriptor); }, ThrowsMessage<std::logic_error>(HasSubstr(message)));
}
