#pragma once
// Starts the analytics back ends, and distributes the events to them.

#include "services/analytics/AnalyticsService.h"

class AnalyticsProcessor : public ServicesInitializer, public IInitializableService {
public:
    static void Describe(Class<AnalyticsProcessor>&) {}
    AnalyticsProcessor();

    void InitializeService(IServiceContainer& container, CompleteCallback done,
                           ErrorCallback failed) override;
    // If type is "", sends to all back ends with getsAllEvents.
    void SendEvent(const std::string& type, const std::string& eventName,
                   const AnalyticsParameters& parameters);
    void SetUserProperty(const std::string& type, const std::string& name, const std::string& value);
    bool IsReady() const;  // all back ends have reported, and consent is settled

protected:
    void AfterInitializationCallback(InitializationStatus status) override;
    void AvailableServices_OnCollectionChanged(const BackEnd& service, bool isAvailable) override;

private:
    static InstallData GetInstallData();  // created at the first start
    template <class Call>
    void ForEach(const std::string& type, const std::string& name, const Call& call);

    std::vector<std::unique_ptr<IAnalyticsService>> services;
    std::vector<Ref<IAnalyticsService>> availableAnalyticsServices;
    bool hasStarted = false;
};
