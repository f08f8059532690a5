#pragma once
// A back end of analytics: takes what the game reports, and writes it into the local log (EventLog.h).

#include "framework/startup/ServicesInitializer.h"
#include "services/analytics/EventLog.h"

struct InstallData {  // this installation, since its first start
    std::string uid, date;
};

class IAnalyticsService : public Referable, public IInitializable {
public:
    const std::string type;    // its name among the back ends, to which events are addressed
    const std::string module;  // and in tests in the field, which may thin out its events
    const bool hearsAll;       // also what is addressed to nobody
    IAnalyticsService(std::string type, std::string module, bool hearsAll)
        : type(std::move(type)), module(std::move(module)), hearsAll(hearsAll) {}

    virtual void SetDeviceId(const std::string& userId) = 0;
    virtual void SetInstallData(const InstallData& data) = 0;
    virtual void SendEvent(const std::string& eventName, const AnalyticsParameters& parameters) = 0;
    virtual void SetUserProperty(const std::string& name, const std::string& value) = 0;
};
