/*
 * Starts fake services through an InitializationQueue and records the run as texts: a number when
 * a service is asked to start, a status when the queue reports a problem, and "complete" at the
 * end. Place<N> hands control to a static function that a test can replace, so a service may
 * answer at once, late, twice or never. The texts and these functions outlive a test, so the
 * destructor of StartupTest clears them for the next one.
 */
#include "engine/SceneTest.h"
#include "framework/ioc/FluentDescriptors.h"
#include "framework/startup/InitializationQueue.h"

namespace {

std::vector<std::string> steps;
// Gives a `start` function access to the test's container; set just before the queue runs.
IServiceContainer* touched = nullptr;
std::function<void()> later;  // what a slow service calls when it has finished

class IPlace {
public:
    virtual ~IPlace() = default;
};
// Place implements both IBank and IPost, so the binding and not the class decides under which one
// a service is found.
class IBank : public IPlace {};
class IPost : public IPlace {};

// A service that does what the test puts into `start`. By default it completes at once.
template <int N>
class Place : public Referable, public IBank, public IPost, public IInitializableService {
public:
    static void Describe(Class<Place<N>>&) {}
    // Static because the queue makes the objects itself, and a test can't reach them before they
    // start. Each Place<N> is a class of its own and so has its own function.
    static inline std::function<void(Place&, CompleteCallback, ErrorCallback)> start;
    static inline bool isAsking = false;

    // While this is true, the queue's time limit doesn't end the wait for the service.
    bool IsWaitingForPlayer() const override { return isAsking; }
    void InitializeService(IServiceContainer&, CompleteCallback done, ErrorCallback failed) override {
        // Recorded before `start` runs, so the step is there even if the service then throws or
        // stays silent.
        steps.push_back(ToText(N));
        if (start)
            start(*this, done, failed);
        else
            done();
    }
};
using First = Place<1>;
using Second = Place<2>;
using Third = Place<3>;

class Signpost : public Component {  // has nothing to initialise
public:
    static void Describe(Class<Signpost>& c) { c.Extends<Component>(); }
};

// The number sets the order, lowest first, so -10, 3 and 5 start as First, Second, Third. The
// types after it are those under which the service is registered.
INIT_QUEUE_SERVICE(First, -10, IBank)
INIT_QUEUE_SERVICE(Second, 3, IPost)
INIT_QUEUE_SERVICE(Third, 5)
INIT_QUEUE_SERVICE(Signpost, 4, Signpost)

class Branch : public First {  // inherits its place in the queue
public:
    static void Describe(Class<Branch>& c) { c.Extends<First>(); }
};
REGISTER(Branch)

class StartupTest : public SceneTest {
protected:
    StartupTest() {
        queue.SetOnComplete([] { steps.push_back("complete"); });
        queue.SetOnError(
            [](const Ref<Referable>&, InitializationStatus status) { steps.push_back(ToText(status)); });
        // The order that INIT_QUEUE_SERVICE declares counts, not this one.
        queue.AddService<Third>().AddService<First>().AddService<Second>();
    }
    ~StartupTest() override {
        steps.clear();
        later = nullptr;
        First::start = nullptr;
        Second::start = nullptr;
        Second::isAsking = false;
    }

    // Must stay ahead of the queue, which is built from it and has to be destroyed first.
    ServiceContainer container;
    InitializationQueue queue{container};
};

}  // namespace

TEST_F(StartupTest, EachServiceWaitsForTheOneBeforeIt) {
    // Keeps the callback uncalled, so First stays unfinished until the test calls `later`.
    First::start = [](First&, auto done, auto) { later = done; };
    queue.AddService<Signpost>();
    queue.Apply();
    Frame();
    EXPECT_EQ(steps, (Texts{"1"}));
    // A service is registered when it has answered, not when it is started.
    EXPECT_FALSE(container.GetService<IBank>());

    later();
    // This one answer carries the queue to its end, as the services after First complete at once.
    // Signpost takes its turn too but writes no step.
    EXPECT_EQ(steps, (Texts{"1", "2", "3", "complete"}));
    EXPECT_TRUE(container.GetService<IBank>().As<First>());
    EXPECT_TRUE(container.GetService<IPost>().As<Second>());
    // The scene had no Signpost, so the queue made a live object for it.
    EXPECT_TRUE(container.GetService<Signpost>()->Object().IsLive());

    later();  // a second answer changes nothing
    // Goes past the time limit to show that no timeout is left that would add a step after the
    // end.
    Pass(InitializationQueue::TIME_LIMIT + 1);
    EXPECT_EQ(steps.size(), 4u);
}

// Each case: what the second of three services does, and how the start goes on.
TEST_F(StartupTest, OnlyAReportedFailureStopsTheGame) {
    struct Case {
        const char* name;
        std::function<void(Second&, Second::CompleteCallback, Second::ErrorCallback)> start;
        // What is expected: the recorded steps, whether IPost can be found afterwards, and how
        // many errors are logged.
        std::vector<std::string> steps;
        bool isRegistered;
        int errors;
    };
    auto report = [](InitializationStatus status) {
        return [status](Second& self, auto, auto failed) { failed(&self, status); };
    };
    // Only a reported Failed ends the start early. A warning keeps the service, while an exception
    // before the answer turns into Skipped and leaves it out. Silence lasts until the time limit
    // and then costs the service its registration, with an error in the log but no status.
    const Case cases[] = {
        {"warns", report(InitializationStatus::Warning), {"1", "2", "Warning", "3", "complete"}, true, 0},
        {"fails", report(InitializationStatus::Failed), {"1", "2", "Failed"}, false, 1},
        {"raises an error",
         [](Second&, auto, auto) { throw std::runtime_error("damaged"); },
         {"1", "2", "Skipped", "3", "complete"},
         false,
         1},
        {"raises an error after its answer",
         [](Second&, auto done, auto) {
             // The answer stands: the later exception is logged but neither undoes the
             // registration nor reports a status.
             done();
             throw std::runtime_error("damaged");
         },
         {"1", "2", "3", "complete"},
         true,
         1},
        {"says nothing", [](Second&, auto, auto) {}, {"1", "2", "3", "complete"}, false, 1},
    };
    for (const Case& one : cases) {
        SCOPED_TRACE(one.name);
        // Services registered in one case would already exist in the next, so each case gets its
        // own container and queue.
        ServiceContainer own;
        InitializationQueue run(own);
        run.SetOnComplete([] { steps.push_back("complete"); });
        run.SetOnError([](const Ref<Referable>& service, InitializationStatus status) {
            EXPECT_TRUE(service.As<Second>());
            steps.push_back(ToText(status));
        });
        run.AddService<First>().AddService<Second>().AddService<Third>();
        steps.clear();
        Second::start = one.start;
        run.Apply();
        // The silent case only goes on after the time limit. For the others the wait shows that
        // nothing more is added.
        Pass(InitializationQueue::TIME_LIMIT + 1);
        EXPECT_EQ(steps, one.steps);
        EXPECT_EQ(bool(own.GetService<IPost>()), one.isRegistered);
        EXPECT_EQ(int(TakeErrors().size()), one.errors);
    }
}

TEST_F(StartupTest, WaitsForThePlayerAndAcceptsLateAnswers) {
    Second::start = [](Second&, auto done, auto) { later = done; };
    Second::isAsking = true;
    queue.Apply();
    // Three time limits go by and Third still hasn't started, because Second says that it waits
    // for the player.
    Pass(3 * InitializationQueue::TIME_LIMIT);
    EXPECT_EQ(steps, (Texts{"1", "2"}));

    Second::isAsking = false;
    // Once Second no longer asks, a single time limit is enough to give it up and go on.
    Pass(InitializationQueue::TIME_LIMIT + 1);
    EXPECT_EQ(steps, (Texts{"1", "2", "3", "complete"}));
    EXPECT_FALSE(container.GetService<IPost>());
    EXPECT_EQ(TakeErrors().size(), 1u);

    later();
    // The late answer still registers the service, but the queue neither starts Third again nor
    // completes twice: 4 steps remain.
    EXPECT_TRUE(container.GetService<IPost>());
    EXPECT_EQ(steps.size(), 4u);
}

TEST_F(StartupTest, AnAnswerMayComeAfterTheQueueIsDestroyed) {
    First::start = [](First&, auto done, auto) { later = done; };
    {
        InitializationQueue ended(container);
        ended.AddService<First>().Apply();
    }
    // The callback outlives its queue. Calling it then neither registers First nor goes on to
    // "complete".
    later();
    EXPECT_EQ(steps, (Texts{"1"}));
    EXPECT_FALSE(container.GetService<IBank>());
}

TEST_F(StartupTest, UsesServicesThatExistAlready) {
    auto early = std::make_shared<First>();
    CreateService(container).SetImplementationInstance(early).BindTo<IBank>().AsSingleton();
    auto sign = Scene::Create("sign")->Add<Signpost>();
    queue.AddService<Signpost>().Apply();
    // The instance registered beforehand stays the only IBank; the queue makes no second one.
    EXPECT_EQ(container.GetService<IBank>().As<First>(), Ref<First>(early.get()));
    EXPECT_EQ(container.GetServices<IBank>().size(), 1u);
    // Signpost is a component, so the one already in the scene is registered and no new object is
    // made.
    EXPECT_EQ(container.GetService<Signpost>(), sign);
}

TEST_F(StartupTest, AServiceRegisteredByAnEarlierOneIsNotMadeAgain) {
    First::start = [](First&, auto done, auto) {
        // Registers IPost while the queue is running, before Second has its turn. The queue must
        // therefore look into the container at each turn and not just once at the start.
        if (!touched->GetService<IPost>())
            CreateService(*touched)
                .SetImplementationInstance(std::make_shared<Second>())
                .BindTo<IPost>()
                .AsSingleton();
        done();
    };
    touched = &container;
    queue.Apply();
    EXPECT_EQ(container.GetServices<IPost>().size(), 1u);
}

TEST_F(StartupTest, ReadsWhatToStart) {
    InitializationQueueConfiguration configuration;
    Reader reader("test");
    ClassOf<InitializationQueueConfiguration>().Read(&configuration, ParseJson(R"({"serviceBindings": [
        {"serviceClass": "Signpost"},
        {"serviceClass": "Vanished"},
        {"serviceClass": "Place<1>", "supportedPlarforms": "Amazon, Huawei"},
        {"serviceClass": "Branch", "supportedPlarforms": "Google"}]})"),
                                                     reader);
    ServiceContainer own;
    InitializationQueue run(own);
    run.Apply(configuration);
    EXPECT_EQ(TakeErrors(), (Texts{"Type Vanished doesn't exists. Check your Initialization Queue "
                                   "Configurator"}));
    // Signpost and Branch remain of the four entries. Vanished names no class, and Place<1> is
    // limited to platforms that don't include this one.
    EXPECT_EQ(run.ServicesCount(), 2);
    // Branch declares no binding itself and is found as IBank through the declaration of First.
    EXPECT_TRUE(own.GetService<IBank>().As<Branch>());

    // A service without INIT_QUEUE_SERVICE is left out, and the game still starts.
    configuration.AddBinding({"InitializationQueueConfiguration", {}, {}});
    ServiceContainer other;
    InitializationQueue second(other);
    second.SetOnComplete([] { steps.push_back("complete"); });
    second.Apply(configuration);
    EXPECT_EQ(steps.back(), "complete");
    TakeErrors();
}
