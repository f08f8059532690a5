#pragma once
// Interface of an analytics back end, which receives the game's events. All current ones write to the local
// log (EventLog.h).

#include "framework/startup/ServicesInitializer.h"
#include "services/analytics/EventLog.h"

struct InstallData {  // identifies this installation; created at the first start
    std::string uid, date;
};

class IAnalyticsService : public Referable, public IInitializable {
public:
    const std::string type;    // name of the back end, for events that are sent only to it
    const std::string module;  // the back end's name in A/B tests, which can drop some of its events
    const bool getsAllEvents;  // if false, only gets events that are sent to it by name
    IAnalyticsService(std::string type, std::string module, bool getsAllEvents)
        : type(std::move(type)), module(std::move(module)), getsAllEvents(getsAllEvents) {}

    virtual void SetDeviceId(const std::string& userId) = 0;
    virtual void SetInstallData(const InstallData& data) = 0;
    virtual void SendEvent(const std::string& eventName, const AnalyticsParameters& parameters) = 0;
    virtual void SetUserProperty(const std::string& name, const std::string& value) = 0;
};
