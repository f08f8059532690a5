/*
 * Builds an application host and takes it through its life: start, pause, resume and quit. The
 * builder collects services, plugins and lifecycle handlers, and Build passes them to a new host.
 * RunAsync makes that host the active one, runs the plugins layer by layer and then launches; from
 * then on, a component in the scene forwards pause, resume and quit. The flags isLaunched and
 * isPaused make repeated or early calls harmless, and only one host can be active at a time.
 */
#include "dormant/apphost/AppHost.h"

#include <algorithm>

#include "dormant/apphost/AggregateError.h"
#include "dormant/apphost/StorageService.h"

// --------------------------------------------------------------------------------------------------- plugins

void AppHostPluginsHub::AddPlugin(const Plugin& plugin) {
    if (!plugin) return;
    // The hub takes one plugin per concrete type, whatever its layer.
    if (Find(typeid(*plugin)))
        throw std::logic_error(Format("Failed to add plugin of type '{0}' because it already exists.",
                                      ClassInfo::NameOf(typeid(*plugin))));
    chunks[plugin->Layer()].push_back(plugin);
}

bool AppHostPluginsHub::RemovePlugin(const Plugin& plugin) {
    if (!plugin) return false;
    auto chunk = chunks.find(plugin->Layer());
    // Compares pointers, so another plugin of the same type isn't removed. Layer() must still
    // return what it did when the plugin was added, or the plugin isn't found.
    if (chunk == chunks.end() || !std::erase(chunk->second, plugin)) return false;
    if (chunk->second.empty()) chunks.erase(chunk);
    return true;
}

AppHostPluginsHub::Plugin AppHostPluginsHub::Find(const std::type_info& type) const {
    // Matches the exact type only; a plugin derived from it isn't found.
    for (const auto& [layer, plugins] : chunks)
        for (const Plugin& plugin : plugins)
            if (typeid(*plugin) == type) return plugin;
    return nullptr;
}

// ------------------------------------------------------------------------------------------------------ host

namespace {

// Forwards pause, resume and quit from the scene to the host.
class CommonAppHostBehaviour : public Component {
public:
    static void Describe(Class<CommonAppHostBehaviour>& c) { c.Extends<Component>(); }
    void OnAppPause(bool paused) override {
        // The component exists before RunAsync sets its host, hence the check.
        if (host) paused ? host->ProcessAppPause() : host->ProcessAppResume();
    }
    void OnDestroy() override {
        if (host) host->ProcessAppQuit();
    }
    Ref<CommonAppHost> host;
};

// The active host. This reference keeps it alive after RunAsync has finished.
std::shared_ptr<IAppHost> instance;

}  // namespace

Ref<IStorageService> CommonAppHost::StorageService() {
    return serviceContainer->GetRequiredService<IStorageService>();
}

Task<> CommonAppHost::RunAsync() {
    // Keeps the host alive while the plugins are awaited, even if the caller drops it.
    auto self = shared_from_this();
    // Comes before the plugins so that they can already use AppHost::Instance(). Throws if another
    // host is active.
    AppHost::AttachAppHost(self);
    Scene::Create("BrinnAppHost")->Add<CommonAppHostBehaviour>()->host = this;
    // A copy, as plugins may change the hub while the loop is suspended. Plugins added then aren't
    // run.
    const AppHostPluginsHub::Chunks chunks = plugins.All();
    try {
        for (const auto& [layer, all] : chunks) {
            // A whole layer is configured before any of it runs, and the next layer starts after
            // that. With A and B in one layer and C in the next: configure A and B, run A and B,
            // configure C, run C.
            for (const auto& plugin : all) co_await plugin->ConfigureAsync(*this);
            for (const auto& plugin : all) co_await plugin->RunAsync(*this);
        }
        ProcessAppLaunch();
    } catch (...) {
        if (!isLaunched) AppHost::DetachAppHost(*this);  // otherwise, no other host could start
        throw;
    }
}

void CommonAppHost::ProcessAppLaunch() {
    // The flag is set before the handlers run, so a nested or second call does nothing.
    if (std::exchange(isLaunched, true)) return;
    appLifecycleDispatcher.EnumerateForward([](IAppLifecycleHandler& handler) { handler.OnAppLaunch(); });
    AppLaunch();
    ProcessAppResume();
}

void CommonAppHost::ProcessAppResume() {
    // Before the launch, this returns without touching isPaused, so the resume at the end of
    // ProcessAppLaunch still takes effect.
    if (!isLaunched || !std::exchange(isPaused, false)) return;
    appLifecycleDispatcher.EnumerateForward([](IAppLifecycleHandler& handler) { handler.OnAppResume(); });
    AppResume();
}

void CommonAppHost::ProcessAppPause() {
    if (!isLaunched || std::exchange(isPaused, true)) return;
    // The reverse of resuming: the event comes first, then the handlers from last to first.
    AppPause();
    appLifecycleDispatcher.EnumerateBackward([](IAppLifecycleHandler& handler) { handler.OnAppPause(); });
}

void CommonAppHost::ProcessAppQuit() {
    if (!isLaunched) return;
    auto self = shared_from_this();  // DetachAppHost may release the last reference
    std::vector<std::exception_ptr> errors;
    try {
        // Handlers see a pause before they quit, unless the host is already paused. An error is
        // kept for later so that quitting continues.
        ProcessAppPause();
    } catch (...) {
        errors.push_back(std::current_exception());
    }
    AppQuit();
    appLifecycleDispatcher.EnumerateBackwardSafely([](IAppLifecycleHandler& handler) { handler.OnAppQuit(); },
                                                   errors);
    // Done before errors are thrown, so that a second quit does nothing and another host can
    // start.
    isLaunched = false;
    AppHost::DetachAppHost(*this);
    if (!errors.empty()) throw AggregateError("The application didn't quit cleanly.", errors);
}

// --------------------------------------------------------------------------------------------------- builder

CommonAppHostBuilder& CommonAppHostBuilder::SetServiceContainer(
    std::shared_ptr<IServiceContainer> container) {
    // Compared with a new container, because even that may have entries. Anything beyond these
    // would be lost in the exchange.
    if (serviceContainer->Count() > ::ServiceContainer().Count())
        throw std::logic_error(
            "Failed to change a ServiceContainer implementation because current implementation is already in "
            "use. To avoid this issue you should call SetServiceContainer on top before any other methods of "
            "IAppHostBuilder.");
    serviceContainer = std::move(container);
    return *this;
}

CommonAppHostBuilder& CommonAppHostBuilder::SetEventAggregator(
    std::shared_ptr<::EventAggregator> aggregator) {
    if (eventAggregator->SubscribersCount() > 0)
        throw std::logic_error(
            "Failed to change a EventAggregator implementation because current implementation is already in "
            "use. To avoid this issue you should call SetEventAggregator on top before any other methods of "
            "IAppHostBuilder.");
    eventAggregator = std::move(aggregator);
    return *this;
}

CommonAppHostBuilder& CommonAppHostBuilder::AddAppLifecycleHandler(const Ref<IAppLifecycleHandler>& handler) {
    appLifecycleDispatcher.Add(handler);
    return *this;
}

CommonAppHostBuilder& CommonAppHostBuilder::AddPlugin(const std::shared_ptr<IAppHostPlugin>& plugin) {
    if (!plugin) return *this;
    // Goes first because it throws for a duplicate type, before Setup can change the builder.
    plugins.AddPlugin(plugin);
    plugin->Setup(*this);
    return *this;
}

std::shared_ptr<CommonAppHost> CommonAppHostBuilder::Build() const {
    // The host must belong to a shared_ptr, as RunAsync and ProcessAppQuit call shared_from_this.
    std::shared_ptr<CommonAppHost> host(new CommonAppHost);
    // The container and the event aggregator are shared with the builder, not copied, so hosts
    // built from the same builder share them too.
    host->serviceContainer = serviceContainer;
    host->eventAggregator = eventAggregator;
    host->appLifecycleDispatcher = appLifecycleDispatcher;
    host->plugins = plugins;
    CreateService<CommonAppHost>(*serviceContainer)
        .SetImplementationInstance(host.get())
        .BindTo<IAppHost>(ServiceBindingOptions::Exclusive)
        .AsSingleton();
    return host;
}

// ------------------------------------------------------------------------------------------ the running host

std::shared_ptr<IAppHost> AppHost::Instance() {
    return instance;
}

void AppHost::AttachAppHost(const std::shared_ptr<IAppHost>& host) {
    // Attaching the active host again is allowed.
    if (instance && instance != host) throw std::logic_error("Another application host is already active.");
    instance = host;
}

void AppHost::DetachAppHost(const IAppHost& host) {
    // A host that isn't active can't displace the one that is.
    if (instance.get() != &host)
        return Log::Warning("Failed to detach application host because it is not attached.");
    instance = nullptr;
}

CommonAppHostBuilder AppHost::CreateDefault() {
    CommonAppHostBuilder builder;
    AddStorageService(builder);
    return builder;
}

Task<> AppHost::BuildAndRunAsync(CommonAppHostBuilder& builder, const Ref<IAppLifecycleHandler>& handler) {
    // The handler stays in the caller's builder, so a later Build on it includes the handler as
    // well.
    std::shared_ptr<CommonAppHost> host = builder.AddAppLifecycleHandler(handler).Build();
    try {
        co_await host->RunAsync();
    } catch (...) {
        // Logged here and then passed on, so the caller still has to handle the failure.
        Log::CurrentException("the application host");
        throw;
    }
}
