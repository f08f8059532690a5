/*
 * Runs a ServicesInitializer over fake networks and checks the combined status, the available
 * services and the logged errors. Initialize of a Network calls the function that the test gave
 * it, which may report at once, later, never, or throw. Manager records what the initializer
 * passes on. The combined status arrives on the main thread in a later frame, unless there was
 * nothing to start, so tests let frames pass before they read it.
 */
#include "framework/startup/ServicesInitializer.h"

#include <chrono>
#include <thread>

#include "engine/SceneTest.h"
#include "framework/ioc/Services.h"

using testing::ElementsAre;

namespace {

class Network : public Referable, public IInitializable {
public:
    explicit Network(std::function<void(Network&)> start, bool isAsync = false)
        : start(std::move(start)), isAsync(isAsync) {}
    bool IsAsyncInitializationEnabled() const override { return isAsync; }
    void SetUserConsent(bool isConsentAvailable) override { consents.push_back(isConsentAvailable); }
    void Initialize() override {
        // Lets a test tell a worker thread from the main one.
        thread = std::this_thread::get_id();
        start(*this);
    }
    void Report(InitializationStatus status) { OnServiceInitialized(this, status); }

    std::function<void(Network&)> start;
    bool isAsync;
    std::vector<bool> consents;
    std::thread::id thread;
};

auto Answer(InitializationStatus status) {
    return [status](Network& self) { self.Report(status); };
}
void Throw(Network&) {
    throw std::runtime_error("no key");
}
void SayNothing(Network&) {}

class Manager : public ServicesInitializer {
public:
    Manager() { OnInitialized().Connect(this, &Manager::AddReport); }
    void AddReport(InitializationStatus status) { reports.push_back(status); }
    // Keeps a copy of the list of available services from the changes alone, so a service
    // announced twice would show up twice.
    void AvailableServices_OnCollectionChanged(const BackEnd& service, bool isAvailable) override {
        auto* network = dynamic_cast<Network*>(service.Get());
        if (isAvailable)
            available.push_back(network);
        else
            std::erase(available, network);
    }
    std::vector<InitializationStatus> reports;
    std::vector<Network*> available;
};

using ServicesInitializerTest = SceneTest;

}  // namespace

TEST_F(ServicesInitializerTest, ReportsOnceWhenAllHaveAnswered) {
    using enum InitializationStatus;
    Network good(Answer(Success)), poor(Answer(Warning)), absent(Answer(Skipped)), slow(SayNothing),
        bad(Throw);
    Manager manager;
    // `slow` is listed twice, but one answer must be enough and it may become available only once.
    manager.Initialize({&good, &poor, &absent, &slow, &slow});
    Frame();
    EXPECT_THAT(manager.reports, ElementsAre());
    slow.Report(Success);
    EXPECT_THAT(manager.reports, ElementsAre());  // reported on the main thread, in a later frame
    Frame();
    // A warning or a skipped service doesn't spoil the Success of the others. `poor` is available
    // in spite of its warning, `absent` isn't.
    EXPECT_THAT(manager.reports, ElementsAre(Success));
    EXPECT_THAT(manager.available, ElementsAre(&good, &poor, &slow));
    EXPECT_THAT(good.consents, ElementsAre(true));

    manager.Initialize({&bad, &absent});
    good.Report(Success);  // is available already: not added again
    Frame();
    // The exception from Throw counts as a failure, and it is the one error logged.
    EXPECT_EQ(manager.reports.back(), Failed);
    EXPECT_THAT(manager.available, ElementsAre(&good, &poor, &slow));
    EXPECT_EQ(TakeErrors().size(), 1u);

    Manager empty;
    // With nothing to wait for, the report comes during Initialize itself, without a frame.
    empty.Initialize({});
    EXPECT_THAT(empty.reports, ElementsAre(None));
}

TEST_F(ServicesInitializerTest, ContinuesWithoutServicesThatDontAnswer) {
    Network silent(SayNothing), good(Answer(InitializationStatus::Success));
    Manager manager;
    manager.Initialize({&silent, &good});
    Pass(ServicesInitializer::TIME_LIMIT + 1);
    // A service that runs out of time is logged but doesn't count as failed, so the answer of
    // `good` decides.
    EXPECT_THAT(manager.reports, ElementsAre(InitializationStatus::Success));
    EXPECT_THAT(manager.available, ElementsAre(&good));
    EXPECT_EQ(TakeErrors().size(), 1u);

    silent.Report(InitializationStatus::Success);
    // A late answer still makes the service available, without waiting for a frame.
    EXPECT_THAT(manager.available, ElementsAre(&good, &silent));
}

TEST_F(ServicesInitializerTest, StartsAsyncServicesOnAWorkerThread) {
    using enum InitializationStatus;
    Network first(Throw, true), second(Answer(Success), true), third(Answer(Success));
    Manager manager;
    manager.Initialize({&first, &second, &third});
    // The worker runs in real time, so this waits for it with real sleeps of 1 ms, at least 2
    // seconds in all before it gives up. The frames in between let the main thread deliver the
    // report.
    for (int i = 0; i < 2000 && manager.reports.empty(); ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
        Frame(0);
    }
    // One failure makes the whole result Failed, although the other two succeeded and are
    // available.
    EXPECT_THAT(manager.reports, ElementsAre(Failed));
    EXPECT_THAT(manager.available, ElementsAre(&second, &third));
    EXPECT_NE(second.thread, std::this_thread::get_id());
    EXPECT_EQ(third.thread, std::this_thread::get_id());
    EXPECT_EQ(TakeErrors().size(), 1u);
}

TEST_F(ServicesInitializerTest, LeavesConsentToThePrivacyManager) {
    class Privacy : public Referable, public IPrivacyManager {};
    Services::CreateServiceSingleton<IPrivacyManager, Privacy>();
    Network network(Answer(InitializationStatus::Success));
    Manager().Initialize({&network});
    // Without a privacy manager the initializer gives consent itself, as the first test shows;
    // with one it must not call SetUserConsent.
    EXPECT_THAT(network.consents, ElementsAre());
    // Services is global: a Privacy left behind would stop the consent in tests that run later.
    Services::Reset();
}
