/*
 * Registers tiny services in a ServiceContainer and checks which object comes back, how long it
 * lives and what a refusal says. Services are described with the CreateService builder, in part
 * through the Add helper, and resolved with GetService. Bow and Archer write to a global list when
 * they are disposed, which shows the order of disposal. The last tests go through the static
 * Services, whose shared state ServicesTest resets after each test.
 */
#include "framework/ioc/ServiceContainer.h"

#include <gmock/gmock.h>

#include <thread>

#include "engine/SceneTest.h"
#include "framework/ioc/Services.h"

using testing::HasSubstr;
using testing::ThrowsMessage;

namespace {

class IBow {
public:
    virtual ~IBow() = default;
};
class IArrow {
public:
    virtual ~IArrow() = default;
};

std::vector<std::string> story;

// N makes distinct classes, so As<> can tell Bow<1> from Bow<2> although both are bound to IBow.
template <int N>
class Bow : public Referable, public IBow, public IDisposable {
public:
    void Dispose() override { story.push_back("bow " + ToText(N)); }
};
template <int N>
class Arrow : public Referable, public IArrow {};

// AllServicesOf<IArrow> fills the vector with all services bound to IArrow. The shorter
// constructor is listed first, so a container that just took the first entry would leave `arrows`
// empty.
class Archer : public Referable, public IDisposable {
public:
    Archer(Service<IBow> bow, std::vector<Service<IArrow>> arrows) : bow(bow), arrows(std::move(arrows)) {}
    explicit Archer(Service<IBow> bow) : bow(bow) {}
    using Constructors = ConstructorList<Constructor<IBow>, Constructor<IBow, AllServicesOf<IArrow>>>;
    void Dispose() override { story.push_back("archer"); }

    Service<IBow> bow;
    std::vector<Service<IArrow>> arrows;
};

// Both constructors take one argument, so with an IBow and an IArrow at hand neither is the larger
// one.
class Doubtful : public Referable {
public:
    explicit Doubtful(Service<IBow>) {}
    explicit Doubtful(Service<IArrow>) {}
    using Constructors = ConstructorList<Constructor<IBow>, Constructor<IArrow>>;
};

// Egg and Hen need each other in their constructors, so neither can be made first.
class Hen;
class Egg : public Referable {
public:
    explicit Egg(Service<Hen>) {}
    using Constructors = ConstructorList<Constructor<Hen>>;
};
class Hen : public Referable {
public:
    explicit Hen(Service<Egg>) {}
    using Constructors = ConstructorList<Constructor<Egg>>;
};

class ServiceContainerTest : public testing::Test {
protected:
    ServiceContainerTest() { story.clear(); }  // the last test's container still wrote to it at its end

    // T is the class to build, Abstraction the type under which it can be requested. No lifetime
    // is chosen here, and ThreadsShareOneSingleton relies on the default being one shared object.
    // The descriptor is returned because RemoveService needs an equal one.
    template <class T, class Abstraction = T>
    ServiceDescriptor Add(ServiceBindingOptions options = ServiceBindingOptions::None) {
        ServiceDescriptor descriptor =
            CreateService<T>(container).template BindTo<Abstraction>(options).Build();
        container.AddService(descriptor);
        return descriptor;
    }
    ServiceContainer container;
};

constexpr auto EXCLUSIVE = ServiceBindingOptions::Exclusive;

}  // namespace

TEST_F(ServiceContainerTest, ReturnsTheLastServiceOrAll) {
    // A new container already counts 3 services, one of them itself as IServiceContainer.
    EXPECT_EQ(container.Count(), 3);
    EXPECT_EQ(container.GetService<IServiceContainer>().Get(), &container);
    EXPECT_FALSE(container.GetService<IBow>());
    EXPECT_THAT([&] { container.GetRequiredService<IBow>(); },
                ThrowsMessage<std::logic_error>("There is no service of type 'IBow'."));

    Add<Bow<1>, IBow>();
    ServiceDescriptor second = Add<Bow<2>, IBow>();
    EXPECT_TRUE(container.GetService<IBow>().As<Bow<2>>());
    auto all = container.GetServices<IBow>();
    ASSERT_EQ(all.size(), 2u);
    EXPECT_TRUE(all[0].As<Bow<1>>());
    EXPECT_FALSE(container.GetService<Bow<1>>());  // registered only as IBow

    // One binding more than the registered descriptor has is enough for no match, so nothing is
    // removed.
    ServiceDescriptor other = second;
    other.Bindings.push_back({ServiceType::Of<Bow<2>>()});
    EXPECT_FALSE(container.RemoveService(other));
    EXPECT_TRUE(container.RemoveService(second));
    EXPECT_TRUE(container.GetService<IBow>().As<Bow<1>>());

    // The builder accepts the unsuitable instance without an error; the mismatch only shows when
    // the service is requested.
    CreateService(container)
        .SetImplementationInstance(std::make_shared<Arrow<1>>())
        .BindTo<Archer>()  // but an Arrow isn't an Archer
        .AsSingleton();
    EXPECT_THROW(container.GetRequiredService<Archer>(), std::logic_error);
}

TEST_F(ServiceContainerTest, ARefusedRegistrationChangesNothing) {
    Add<Bow<1>, IBow>(EXCLUSIVE);
    Add<Arrow<1>, IArrow>();
    // Refused although the old binding is to IBow and the new one to Bow<1>: the implementation
    // class itself is already registered.
    EXPECT_THAT([&] { Add<Bow<1>>(); },
                ThrowsMessage<std::logic_error>(HasSubstr("already contains a service")));
    EXPECT_THAT(([&] { Add<Bow<2>, IBow>(); }),
                ThrowsMessage<std::logic_error>(HasSubstr("marked as exclusive")));
    // Arrow<2> could have its own type, but it also wants IArrow for itself alone, and Arrow<1>
    // already has that. One refused binding refuses the whole service, so it can't be found as
    // Arrow<2> either.
    auto both = CreateService<Arrow<2>>(container).BindTo<Arrow<2>>().BindTo<IArrow>(EXCLUSIVE);
    EXPECT_THAT([&] { both.Apply(); },
                ThrowsMessage<std::logic_error>(HasSubstr("reserved by other services")));
    EXPECT_FALSE(container.GetService<Arrow<2>>());
    // The 3 services of a new container, plus Bow<1> and Arrow<1>.
    EXPECT_EQ(container.Count(), 5);
}

TEST_F(ServiceContainerTest, ObjectsLiveAsLongAsTheirLifetimeSays) {
    CreateService<Bow<1>>(container).BindTo<Bow<1>>().AsSingleton();
    CreateService<Bow<2>>(container).BindTo<Bow<2>>().AsScoped();
    CreateService<Bow<3>>(container).BindTo<Bow<3>>().AsTransient();
    CreateService<Archer>(container).BindTo<Archer>().AsScoped();
    CreateService<Bow<4>>(container).BindTo<IBow>().AsScoped();

    auto scope = container.CreateScope();
    // A singleton is shared by the container and its scopes. A scoped service is made once for
    // each of them, the container included, and a transient one at each request.
    EXPECT_EQ(scope->GetService<Bow<1>>(), container.GetService<Bow<1>>());
    EXPECT_NE(scope->GetService<Bow<2>>(), container.GetService<Bow<2>>());
    EXPECT_EQ(scope->GetService<Bow<2>>(), scope->GetService<Bow<2>>());
    auto transient = scope->GetService<Bow<3>>();
    EXPECT_NE(scope->GetService<Bow<3>>(), transient);
    EXPECT_TRUE(transient);  // lives as long as it is held

    Ref<Archer> archer = scope->GetService<Archer>();
    EXPECT_EQ(archer->bow, scope->GetService<IBow>());
    scope->Dispose();
    scope->Dispose();
    // Disposal runs backwards through creation: the scope made Bow<2>, then Bow<4> for the archer,
    // then the archer. The second Dispose adds nothing, and Bow<1> is missing because it belongs
    // to the container.
    EXPECT_EQ(story, (Texts{"archer", "bow 4", "bow 2"}));
    // A Ref doesn't keep its object alive, so it is empty once the scope has let the archer go.
    EXPECT_FALSE(archer);
    EXPECT_THROW(scope->GetService<IBow>(), std::logic_error);

    story.clear();
    container.Dispose();
    // The container has its own Bow<2>, made in the comparison above just after Bow<1>, so it goes
    // first.
    EXPECT_EQ(story, (Texts{"bow 2", "bow 1"}));
    EXPECT_THROW(container.GetService<IBow>(), std::logic_error);
}

TEST_F(ServiceContainerTest, UsesTheLargestConstructorThatItCanFill) {
    Add<Archer>();
    EXPECT_THAT([&] { container.GetService<Archer>(); },
                ThrowsMessage<std::logic_error>(HasSubstr("No constructor for type 'Archer'")));
    Add<Bow<1>, IBow>();
    EXPECT_TRUE(container.GetService<Archer>()->bow);  // now that there is an IBow, another attempt succeeds

    ServiceContainer richer;
    // Registered ahead of what it needs. The constructor is chosen at the request, when the bow
    // and both arrows are there.
    CreateService<Archer>(richer).BindTo<Archer>().AsSingleton();
    CreateService<Bow<1>>(richer).BindTo<IBow>().AsSingleton();
    CreateService<Arrow<1>>(richer).BindTo<IArrow>().AsSingleton();
    CreateService<Arrow<2>>(richer).BindTo<IArrow>().AsSingleton();
    EXPECT_EQ(richer.GetService<Archer>()->arrows.size(), 2u);

    // With this option a missing IBow is passed to the constructor as an empty service, where the
    // default options make the request throw.
    ServiceContainer generous({.AllowToInjectDefaults = true});
    CreateService<Archer>(generous).BindTo<Archer>().AsSingleton();
    EXPECT_FALSE(generous.GetService<Archer>()->bow);

    Add<Doubtful>();
    // With the IBow from above, both constructors of Doubtful can now be filled.
    Add<Arrow<1>, IArrow>();
    EXPECT_THAT([&] { container.GetService<Doubtful>(); },
                ThrowsMessage<std::logic_error>(HasSubstr("ambiguous:\nDoubtful(IBow)\nDoubtful(IArrow)")));
}

TEST_F(ServiceContainerTest, DetectsCircularDependencies) {
    Add<Hen>();
    Add<Egg>();
    // Asked twice, so that anything left over from the first failed attempt would show in the
    // second message.
    for (int i = 0; i < 2; ++i)
        EXPECT_THAT(
            [&] { container.GetService<Hen>(); },
            ThrowsMessage<std::logic_error>("A circular dependency was detected for the service of type "
                                            "'Hen'.\nHen ->\nEgg ->\nHen"));
}

TEST_F(ServiceContainerTest, FactoriesThatAskForEachOtherAreStopped) {
    // Makes a factory that passes the request on to another type. `needed` is captured by value,
    // because the factory runs long after this call has returned.
    const auto asksFor = [](const ServiceType& needed) {
        return [needed](IServiceProvider& provider) -> Service<Referable> {
            return provider.GetService(needed);
        };
    };
    CreateService<Bow<1>>(container)
        .BindTo<IBow>()
        .SetImplementationFactory(asksFor(ServiceType::Of<IArrow>()))
        .AsTransient();
    CreateService<Arrow<1>>(container)
        .BindTo<IArrow>()
        .SetImplementationFactory(asksFor(ServiceType::Of<IBow>()))
        .AsTransient();
    // IBow's factory asks for IArrow, whose factory asks for IBow again. No constructor reveals
    // this, so the circle can only be noticed while the factories run.
    for (int i = 0; i < 2; ++i)
        EXPECT_THAT([&] { container.GetService<IBow>(); },
                    ThrowsMessage<std::logic_error>(HasSubstr("circular")));
}

TEST_F(ServiceContainerTest, AFailedFactoryIsAskedAgain) {
    int calls = 0;
    CreateService<Bow<1>>(container)
        .BindTo<IBow>()
        .SetImplementationFactory([&](IServiceProvider&) -> Service<Referable> {
            if (++calls == 1) throw std::runtime_error("no wood");
            return std::make_shared<Bow<1>>();
        })
        .AsSingleton();
    // The factory's own exception reaches the caller unchanged, and no failed singleton is kept.
    EXPECT_THROW(container.GetService<IBow>(), std::runtime_error);
    EXPECT_EQ(container.GetService<IBow>(), container.GetService<IBow>());
    // One failed call and one that made the object; the second request in the line above got the
    // same object without a call.
    EXPECT_EQ(calls, 2);
}

TEST_F(ServiceContainerTest, ThreadsShareOneSingleton) {
    Add<Bow<1>, IBow>();
    Add<Archer>();
    std::vector<std::thread> threads;
    std::array<Ref<Archer>, 8> found;
    // Each thread writes only to its own element of a fixed array, so the results need no lock
    // until the threads are joined.
    for (auto& one : found) threads.emplace_back([&] { one = container.GetService<Archer>(); });
    // Registers while the threads may still be resolving, so both kinds of access can overlap.
    Add<Arrow<1>, IArrow>();
    for (auto& thread : threads) thread.join();
    for (auto& one : found) EXPECT_EQ(one, found[0]);
}

class ServicesTest : public SceneTest {
protected:
    ~ServicesTest() override { Services::Reset(); }
};

// A component lives only as long as its object in the scene, whereas Silent is a plain object that
// shared ownership keeps alive.
class Notifier : public Component, public ISystemPopupService {
public:
    static void Describe(Class<Notifier>& c) { c.Extends<Component>(); }
};
class Silent : public Referable, public ISystemPopupService {};

TEST_F(ServicesTest, FindsCommonServices) {
    // Without a registration these return an empty service and don't throw.
    EXPECT_FALSE(Services::AtTrackingManager());
    EXPECT_FALSE(Services::SystemPopupService());
    Service<ISystemPopupService> silent = std::make_shared<Silent>();
    Services::CreateServiceSingleton<ISystemPopupService, Notifier>(silent);  // refused: it isn't a Notifier
    EXPECT_FALSE(Services::SystemPopupService());
    Services::CreateServiceSingleton<ISystemPopupService, Silent>(silent);
    EXPECT_EQ(Services::SystemPopupService(), silent);

    Services::Reset();
    auto notifier = Scene::Create("notifier")->Add<Notifier>();
    Services::CreateLoomService<ISystemPopupService, Notifier>(notifier).AsSingleton();
    EXPECT_TRUE(Services::SystemPopupService());
    Scene::DestroyNow(&notifier->Object());
    EXPECT_FALSE(Services::SystemPopupService());  // gone with its object in the scene
}

TEST_F(ServicesTest, MakesServicesFromBlueprints) {
    auto blueprint = Resources::NewBlueprint("notifier");
    auto original = blueprint->Add<Notifier>();
    Services::CreateLoomService<Notifier>()
        .BindTo<ISystemPopupService>()
        .SetReferenceToResource(original)
        .AsTransient();
    auto first = Services::GetService<ISystemPopupService>().As<Notifier>();
    EXPECT_TRUE(first->IsRunning());
    // The component in the blueprint is only a pattern: each transient request makes another
    // running copy of it.
    EXPECT_NE(Services::GetService<ISystemPopupService>().As<Notifier>(), first);
}
