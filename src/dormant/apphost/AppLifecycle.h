#pragma once
// Notifies handlers in a fixed order when the application is launched, resumed, paused and quit.

#include <functional>
#include <vector>

#include "engine/core/Enum.h"
#include "engine/core/Ref.h"

// Higher layers start first and stop last. Other values between the named ones are allowed.
ENUM(AppHostLayer, Application = 0, Default = 0, PreApplication = 10, PostInternal = 90, Internal = 100)

class IAppLifecycleHandler {
public:
    virtual ~IAppLifecycleHandler() = default;
    virtual void OnAppLaunch() {}
    virtual void OnAppResume() {}
    virtual void OnAppPause() {}
    virtual void OnAppQuit() {}
};

class AppLifecycleDispatcher {
public:
    using Handler = Ref<IAppLifecycleHandler>;
    using Action = std::function<void(IAppLifecycleHandler&)>;

    int Count() const { return int(descriptors.size()); }
    // Ignores handlers that were already added. Within a layer, the smaller order comes first.
    void Add(const Handler& handler, AppHostLayer layer = AppHostLayer::Application, int order = 0);
    void Remove(const Handler& handler);
    bool Contains(const Handler& handler) const { return TryGetDescriptor(handler) != nullptr; }

    struct Descriptor {
        AppLifecycleDispatcher::Handler Handler;
        AppHostLayer Layer;
        int Order;
    };
    // Null if there is no such handler. Valid until the next Add or Remove.
    const Descriptor* TryGetDescriptor(const Handler& handler) const;

    // If an action adds or removes handlers, this takes effect with the next call. An exception ends the
    // loop, except in EnumerateBackwardSafely, which collects all exceptions.
    void EnumerateForward(const Action& action) const;
    void EnumerateBackward(const Action& action) const;
    void EnumerateBackwardSafely(const Action& action, std::vector<std::exception_ptr>& errors) const;

private:
    std::vector<Descriptor> descriptors;  // in forward order
};
