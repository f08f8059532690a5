#pragma once
// The game's service container, with shortcuts for common services. A missing service gives an empty handle.

#include "framework/ioc/FluentDescriptors.h"

using IAbTestService = class AbTestService;
using IAdvertisingManager = class CustomAdvertisingManager;
using IAnalyticsManager = class AnalyticsManager;
using IAnalyticsProcessor = class AnalyticsProcessor;
using IEventsSamplingService = class SamplingService;
using INotificationManager = class NotificationManager;
namespace General {
class StatisticsManager;
}
using IStatisticsManager = General::StatisticsManager;

// Base of services without functions: other code only checks whether they are registered.
struct IMarkerService {
    virtual ~IMarkerService() = default;
};
// Asks the player for consent. If it isn't registered, back ends start as if the player had agreed.
struct IPrivacyManager : IMarkerService {};
// The following services aren't registered on desktops, which don't need them.
struct IAdvertisingManagerSettings : IMarkerService {};
struct IAnalyticsManagerSettings : IMarkerService {};
struct IAtTrackingManager : IMarkerService {};
struct IPrivacyPopupContentTexts : IMarkerService {};
struct ISystemPopupService : IMarkerService {};

class Services {
public:
    static IServiceContainer& Container();

    template <class T>
    static Service<T> GetService() {
        return Container().GetService<T>();
    }
    template <class T>
    static Service<T> GetRequiredService() {
        return Container().GetRequiredService<T>();
    }

    // These return the service, or null if it isn't registered, and cache it once it is found. The caller
    // must include the header of the service's class.
    // clang-format off
    template <class T = IAbTestService> static Ref<T> AbTestService() { return Cached<T>(); }
    template <class T = IAdvertisingManager> static Ref<T> AdvertisingManager() { return Cached<T>(); }
    template <class T = IAdvertisingManagerSettings> static Ref<T> AdvertisingManagerSettings() { return Cached<T>(); }
    template <class T = IAnalyticsManager> static Ref<T> AnalyticsManager() { return Cached<T>(); }
    template <class T = IAnalyticsManagerSettings> static Ref<T> AnalyticsManagerSettings() { return Cached<T>(); }
    template <class T = IAnalyticsProcessor> static Ref<T> AnalyticsProcessor() { return Cached<T>(); }
    template <class T = IAtTrackingManager> static Ref<T> AtTrackingManager() { return Cached<T>(); }
    template <class T = IEventsSamplingService> static Ref<T> EventsSamplingService() { return Cached<T>(); }
    template <class T = INotificationManager> static Ref<T> NotificationManager() { return Cached<T>(); }
    template <class T = IPrivacyManager> static Ref<T> PrivacyManager() { return Cached<T>(); }
    template <class T = IPrivacyPopupContentTexts> static Ref<T> PrivacyPopupContentTexts() { return Cached<T>(); }
    template <class T = IStatisticsManager> static Ref<T> StatisticsManager() { return Cached<T>(); }
    template <class T = ISystemPopupService> static Ref<T> SystemPopupService() { return Cached<T>(); }
    // clang-format on

    // Describes a service. Register it with Apply, AsSingleton, AsScoped or AsTransient.
    template <class Abstraction, class T>
    static ServiceFluentDescriptor<T> CreateService() {
        return ::CreateService<T>(Container()).template BindTo<Abstraction>();
    }
    template <class Abstraction, class T>
    static void CreateServiceScoped() {
        CreateService<Abstraction, T>().AsScoped();
    }
    template <class Abstraction, class T>
    static void CreateServiceSingleton() {
        CreateService<Abstraction, T>().AsSingleton();
    }
    // Registers an existing object. Does nothing if the object isn't a T.
    template <class Abstraction, class T>
    static void CreateServiceSingleton(const Service<Abstraction>& instance) {
        if (Service<T> known = instance.template As<T>())
            CreateService<Abstraction, T>().SetImplementationInstance(known).AsSingleton();
    }
    template <class Abstraction, class T>
    static void CreateServiceSingleton(const std::shared_ptr<T>& instance) {
        CreateServiceSingleton<Abstraction, T>(Service<Abstraction>(instance));
    }
    template <class T>
    static LoomFluentDescriptor<T> CreateLoomService() {
        return ::CreateLoomService<T>(Container());
    }
    template <class Abstraction, class T>
    static LoomFluentDescriptor<T> CreateLoomService(const Ref<T>& instance) {
        auto descriptor = CreateLoomService<T>();
        descriptor.template BindTo<Abstraction>().SetImplementationInstance(instance).SetUseInstance();
        return descriptor;
    }

    // Replaces the container with a new one, for tests that run several games.
    static void Reset();

private:
    template <class T>
    static Ref<T> Cached() {
        static Ref<T> found;
        static int foundIn = 0;
        if (!found || foundIn != run) found = GetService<T>();
        foundIn = run;
        return found;
    }
    static inline int run = 0;  // a new number after each Reset
};
