#pragma once
// Runs an application made of plugins, with a service container and an event aggregator. The game itself is
// started by its initialization queue instead.
//
//     AppHost::BuildAndRunAsync(AppHost::CreateDefault().AddPlugin(std::make_shared<Plugin>()), &handler);

#include <map>

#include "dormant/apphost/AppLifecycle.h"
#include "framework/events/EventAggregator.h"
#include "framework/ioc/FluentDescriptors.h"

class CommonAppHost;
class CommonAppHostBuilder;
class IStorageService;
using IAppHost = CommonAppHost;

class IAppHostPlugin {
public:
    virtual ~IAppHostPlugin() = default;
    virtual AppHostLayer Layer() const { return AppHostLayer::Application; }
    virtual void Setup(CommonAppHostBuilder&) {}
    virtual Task<> ConfigureAsync(IAppHost&) { return Task<>::Completed(); }
    virtual Task<> RunAsync(IAppHost&) { return Task<>::Completed(); }
};

// The plugins, sorted by layer. There can be only one of each type.
class AppHostPluginsHub {
public:
    using Plugin = std::shared_ptr<IAppHostPlugin>;
    using Chunk = std::vector<Plugin>;  // plugins of one layer, in the order in which they were added
    using Chunks = std::map<AppHostLayer, Chunk, std::greater<>>;

    void AddPlugin(const Plugin& plugin);
    bool RemovePlugin(const Plugin& plugin);  // false if it wasn't there
    template <class T>
    bool RemovePlugin() {
        return RemovePlugin(Find(typeid(T)));
    }
    template <class T>
    std::shared_ptr<T> GetPlugin() const {
        return std::static_pointer_cast<T>(Find(typeid(T)));
    }
    template <class T>
    bool ContainsPlugin() const {
        return Find(typeid(T)) != nullptr;
    }
    bool ContainsPlugin(const Plugin& plugin) const { return plugin && Find(typeid(*plugin)) == plugin; }

    const Chunk* GetChunk(AppHostLayer layer) const {  // null if the layer has no plugins
        auto found = chunks.find(layer);
        return found == chunks.end() ? nullptr : &found->second;
    }
    const Chunks& All() const { return chunks; }  // in the order in which they run
    void Clear() { chunks.clear(); }

private:
    Plugin Find(const std::type_info& type) const;
    Chunks chunks;
};

class CommonAppHost : public Referable, public std::enable_shared_from_this<CommonAppHost> {
public:
    Event<> AppLaunch, AppResume, AppPause, AppQuit;

    IServiceContainer& ServiceContainer() const { return *serviceContainer; }
    ::EventAggregator& EventAggregator() const { return *eventAggregator; }
    ::AppLifecycleDispatcher& AppLifecycleDispatcher() { return appLifecycleDispatcher; }
    Ref<IStorageService> StorageService();  // throws if there is none

    // Layer by layer, configures all plugins of the layer, then runs them. After that, launches the
    // application.
    Task<> RunAsync();

    void ProcessAppLaunch();
    void ProcessAppResume();
    void ProcessAppPause();
    void ProcessAppQuit();

private:
    friend class CommonAppHostBuilder;
    CommonAppHost() = default;

    std::shared_ptr<IServiceContainer> serviceContainer;
    std::shared_ptr<::EventAggregator> eventAggregator;
    ::AppLifecycleDispatcher appLifecycleDispatcher;
    AppHostPluginsHub plugins;
    bool isLaunched = false, isPaused = true;
};

class CommonAppHostBuilder {
public:
    // The service container and the event aggregator can only be replaced before anything uses them.
    IServiceContainer& ServiceContainer() const { return *serviceContainer; }
    ::EventAggregator& EventAggregator() const { return *eventAggregator; }
    CommonAppHostBuilder& SetServiceContainer(std::shared_ptr<IServiceContainer> container);
    CommonAppHostBuilder& SetEventAggregator(std::shared_ptr<::EventAggregator> aggregator);
    CommonAppHostBuilder& AddAppLifecycleHandler(const Ref<IAppLifecycleHandler>& handler);
    CommonAppHostBuilder& AddPlugin(const std::shared_ptr<IAppHostPlugin>& plugin);
    template <class T>
    std::shared_ptr<T> GetPlugin() const {
        return plugins.GetPlugin<T>();
    }
    std::shared_ptr<CommonAppHost> Build() const;

private:
    std::shared_ptr<IServiceContainer> serviceContainer = std::make_shared<::ServiceContainer>();
    std::shared_ptr<::EventAggregator> eventAggregator = std::make_shared<::EventAggregator>();
    AppLifecycleDispatcher appLifecycleDispatcher;
    AppHostPluginsHub plugins;
};

// The running host, until it quits. There is only one at a time.
namespace AppHost {
std::shared_ptr<IAppHost> Instance();
void AttachAppHost(const std::shared_ptr<IAppHost>& host);
void DetachAppHost(const IAppHost& host);
CommonAppHostBuilder CreateDefault();  // with the storage service
// Exceptions are logged, then passed on to the task.
Task<> BuildAndRunAsync(CommonAppHostBuilder& builder, const Ref<IAppLifecycleHandler>& handler = {});
}  // namespace AppHost
