/*
 * Checks how an application host starts, pauses and quits, and how it stores data models on the
 * way. Handlers and plugins append what happens to them to one shared list, and the tests compare
 * that list with the expected order. Control runs from a builder to a host, through the plugins
 * layer by layer, and then to the lifecycle handlers. Only one host can be active at a time, so
 * the fixture closes the scene after each test and empties the list. Later tests change a model,
 * pause the scene and look for the saved result.
 */
#include "dormant/apphost/AppHost.h"

#include "dormant/apphost/AggregateError.h"
#include "dormant/apphost/StorageService.h"
#include "engine/SceneTest.h"
#include "engine/TemporaryFolder.h"
#include "engine/host/Files.h"

using testing::HasSubstr;
using testing::ThrowsMessage;

namespace {

std::vector<std::string> story;

class Handler : public Referable, public IAppLifecycleHandler {
public:
    explicit Handler(std::string name) : name(std::move(name)) {}
    void OnAppLaunch() override { Record("launch"); }
    void OnAppResume() override { Record("resume"); }
    void OnAppPause() override { Record("pause"); }
    // The call is recorded before the throw, so the list also shows handlers that failed.
    void OnAppQuit() override {
        Record("quit");
        if (failsToQuit) throw std::runtime_error(name + " is busy");
    }
    bool failsToQuit = false;

private:
    void Record(const char* what) { story.push_back(name + " " + what); }
    std::string name;
};

// The layer is a template argument because the hub tells plugins apart by type: Plugin<0> and
// Plugin<90> can live side by side, two of Plugin<0> can't share a builder.
template <int LAYER>
class Plugin : public IAppHostPlugin {
public:
    AppHostLayer Layer() const override { return AppHostLayer(LAYER); }
    Task<> ConfigureAsync(IAppHost&) override {
        story.push_back("configure " + ToText(LAYER));
        return configured;
    }
    Task<> RunAsync(IAppHost&) override {
        story.push_back("run " + ToText(LAYER));
        return Task<>::Completed();
    }
    // A test can put an unfinished or failed task here to hold or break the start of the host
    // between configuring and running.
    Task<> configured = Task<>::Completed();
};

// The field name given in Describe is also the key in the saved form, as in {"level":7}. The
// default of 1 differs from the 7 used by the tests, so a model that wasn't loaded is noticed.
struct Progress : DataModelSingleton<Progress> {
    static void Describe(Class<Progress>& c) { c.Field("level", &Progress::level); }
    int level = 1;
};

class AppHostTest : public SceneTest {
protected:
    AppHostTest() { Files::SetUserFolder(folder.Path()); }
    ~AppHostTest() override {
        // Closing the scene makes a running host pause and quit, and pausing saves models. The
        // folder is a member and is deleted only after this body, so it still exists at that time.
        Scene::Close();
        story.clear();
    }
    TemporaryFolder folder;
};

}  // namespace

TEST_F(AppHostTest, HandlersStartInOrderAndStopInReverse) {
    Handler a("a"), b("b"), c("c"), d("d");
    AppLifecycleDispatcher dispatcher;
    dispatcher.Add(&a, AppHostLayer::Application, 5);
    // The layer counts before the order number: even with -1000, b comes after d, which is in the
    // Internal layer. Numbers are compared only within a layer, where c with 1 precedes a with 5.
    dispatcher.Add(&b, AppHostLayer::PostInternal, -1000);
    dispatcher.Add(&c, AppHostLayer::Application, 1);
    dispatcher.Add(&d, AppHostLayer::Internal);
    dispatcher.Add(&a, AppHostLayer::Internal);  // ignored: it was added before
    dispatcher.EnumerateForward([&](IAppLifecycleHandler& handler) { handler.OnAppLaunch(); });
    EXPECT_EQ(story, (Texts{"d launch", "b launch", "c launch", "a launch"}));

    story.clear();
    dispatcher.EnumerateBackward([&](IAppLifecycleHandler& handler) {
        // This runs for every handler in the pass, so b is removed before its own turn and is
        // still paused. The repeated removals change nothing, and three handlers remain.
        dispatcher.Remove(&b);  // takes effect from the next call
        handler.OnAppPause();
    });
    EXPECT_EQ(story, (Texts{"a pause", "c pause", "b pause", "d pause"}));
    EXPECT_EQ(dispatcher.Count(), 3);
    // Order 5 is from the first registration, so the second one neither moved nor replaced it.
    EXPECT_EQ(dispatcher.TryGetDescriptor(&a)->Order, 5);
    EXPECT_FALSE(dispatcher.TryGetDescriptor(&b));
}

TEST_F(AppHostTest, TheHubKnowsItsPluginsByTypeAndLayer) {
    AppHostPluginsHub hub;
    const auto early = std::make_shared<Plugin<90>>(), twin = std::make_shared<Plugin<90>>();
    hub.AddPlugin(std::make_shared<Plugin<0>>());
    hub.AddPlugin(early);
    EXPECT_TRUE(hub.ContainsPlugin<Plugin<90>>());
    EXPECT_TRUE(hub.ContainsPlugin(early));
    // The twin has the same type but is another object. Asking by type finds any instance, asking
    // with a pointer finds only that very one.
    EXPECT_FALSE(hub.ContainsPlugin(twin));
    // Layer 90 comes first although layer 0 was added before it: higher numbers lead.
    EXPECT_EQ(hub.All().begin()->first, AppHostLayer::PostInternal);
    EXPECT_EQ(hub.GetChunk(AppHostLayer::PostInternal)->size(), 1u);

    EXPECT_FALSE(hub.RemovePlugin(twin));
    EXPECT_TRUE(hub.RemovePlugin<Plugin<90>>());
    EXPECT_FALSE(hub.RemovePlugin<Plugin<90>>());
    // A layer that loses its last plugin has no chunk any more, rather than an empty one.
    EXPECT_FALSE(hub.GetChunk(AppHostLayer::PostInternal));
}

TEST_F(AppHostTest, RunsPluginsLayerByLayerAndThenTheApplication) {
    auto slow = std::make_shared<Plugin<90>>();
    const TaskSource<> configured;
    slow->configured = configured;
    Handler handler("app");
    auto builder = AppHost::CreateDefault();
    builder.AddPlugin(std::make_shared<Plugin<0>>()).AddPlugin(slow);
    // Another instance doesn't help: the builder already has a plugin of this type.
    EXPECT_THROW(builder.AddPlugin(std::make_shared<Plugin<0>>()), std::logic_error);

    Task<> run = AppHost::BuildAndRunAsync(builder, &handler);
    // The host runs within the call up to the first unfinished task. Layer 90 is still being
    // configured, so it hasn't run and layer 0 hasn't even been configured.
    EXPECT_EQ(story, (Texts{"configure 90"}));
    // Completing the task continues the start right here, so the whole rest of the list is there
    // on the next line.
    configured.Complete();
    EXPECT_TRUE(run.IsCompleted());
    EXPECT_EQ(story, (Texts{"configure 90", "run 90", "configure 0", "run 0", "app launch", "app resume"}));

    CommonAppHostBuilder second;
    EXPECT_THAT([&] { second.Build()->RunAsync().Get(); },
                ThrowsMessage<std::logic_error>("Another application host is already active."));

    story.clear();
    Scene::NotifyPause(true);
    // The application is already paused, so the second notice adds nothing to the list.
    Scene::NotifyPause(true);
    Scene::NotifyPause(false);
    // Closing a resumed application pauses it first and then quits, so handlers can rely on a
    // pause before the end.
    Scene::Close();
    EXPECT_EQ(story, (Texts{"app pause", "app resume", "app pause", "app quit"}));
    EXPECT_FALSE(AppHost::Instance());
}

TEST_F(AppHostTest, EveryHandlerQuitsEvenIfOthersFail) {
    Handler first("first"), second("second");
    first.failsToQuit = second.failsToQuit = true;
    CommonAppHostBuilder builder;
    auto host = builder.AddAppLifecycleHandler(&first).AddAppLifecycleHandler(&second).Build();
    host->ProcessAppPause();  // ignored before the launch
    host->RunAsync();
    // Handlers quit in reverse order, so second fails first. Its exception is kept while first has
    // its turn, and both are thrown together at the end, after the host has given up its place as
    // the active one.
    EXPECT_THAT([&] { host->ProcessAppQuit(); },
                ThrowsMessage<AggregateError>(HasSubstr("(second is busy) (first is busy)")));
    EXPECT_EQ(story.back(), "first quit");
    EXPECT_FALSE(AppHost::Instance());
}

TEST_F(AppHostTest, AnotherHostCanStartAfterAFailedOne) {
    auto broken = std::make_shared<Plugin<0>>();
    const TaskSource<> configured;
    // The task has failed before the host starts, so the error meets the very first configuring
    // step. It is rethrown by Get and also logged once.
    configured.Fail(std::make_exception_ptr(std::runtime_error("no disk")));
    broken->configured = configured;
    CommonAppHostBuilder builder;
    EXPECT_THROW(AppHost::BuildAndRunAsync(builder.AddPlugin(broken)).Get(), std::runtime_error);
    EXPECT_FALSE(AppHost::Instance());
    EXPECT_EQ(TakeErrors().size(), 1u);
}

TEST_F(AppHostTest, SavesTheModelsWhenTheApplicationPauses) {
    auto builder = AppHost::CreateDefault();
    AppHost::BuildAndRunAsync(builder);
    Progress::Instance().level = 7;
    Scene::NotifyPause(true);
    EXPECT_TRUE(Files::Exists(folder / "Roaming/Progress.dat"));
    // A separate source reads the file, so the 7 comes from disk and not from the live model.
    auto saved = DataSourceFactory::CreateDefaultDataSource<Progress>();
    saved->Load();
    EXPECT_EQ(saved->Model<Progress>()->level, 7);
    // This drops the live model. The next access has to load it again, and would give 1 if nothing
    // had been saved.
    Progress::CloseInstance();
    EXPECT_EQ(Progress::Instance().level, 7);
}

TEST_F(AppHostTest, TheApplicationChoosesWhereModelsAreStored) {
    auto storage = std::make_shared<InMemoryKeyValueStorage>();
    auto builder = AppHost::CreateDefault();
    ConfigureStorageService(builder, [&](DataSourceHub& hub) {
        hub.Add(std::make_shared<KeyValueDataSource>("", DataModelType::Of<Progress>(), "progress",
                                                     std::make_shared<JsonicJsonSerializer>(), storage));
    });
    AppHost::BuildAndRunAsync(builder);
    Progress::Instance().level = 7;
    Scene::NotifyPause(true);
    EXPECT_EQ(storage->Get("progress"), R"({"level":7})");
    EXPECT_FALSE(Files::Exists(folder / "Roaming/Progress.dat"));

    CommonAppHostBuilder without;
    // Unlike the result of CreateDefault, a plain builder has no storage that could be configured.
    EXPECT_THROW(ConfigureStorageService(without, [](DataSourceHub&) {}), std::logic_error);
}

TEST_F(AppHostTest, TheContainerCanBeReplacedUntilItIsUsed) {
    CommonAppHostBuilder builder;
    auto container = std::make_shared<ServiceContainer>();
    builder.SetServiceContainer(container);
    CreateService<Handler>(*container)
        .SetImplementationInstance(std::make_shared<Handler>("a"))
        .AsSingleton();
    // Registering a service put the container to use. From then on the builder refuses any
    // replacement, even the same container.
    EXPECT_THAT([&] { builder.SetServiceContainer(container); },
                ThrowsMessage<std::logic_error>(HasSubstr("already in use")));
}

TEST_F(AppHostTest, AModelNeedsARunningApplication) {
    // No host has been started in this test, and models are reached through the active one.
    EXPECT_THROW(Progress::Instance(), std::logic_error);
    EXPECT_THROW(Progress::CloseInstance(), std::logic_error);
}
