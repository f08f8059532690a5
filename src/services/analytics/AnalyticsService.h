#pragma once
// A back end of analytics: takes what the game reports, and writes it into the local log (EventLog.h).

#include "framework/startup/ServicesInitializer.h"
#include "services/analytics/EventLog.h"

struct InstallData {  // this installation, since its first start
    std::string uid, date;
};

class IAnalyticsService : public Referable, public IInitializable {
public:
    // Its name among the back ends: events are addressed to it, and tests in the field thin out its events by
    // it.
    const std::string type;
    const bool hearsAll;  // also what is addressed to nobody
    IAnalyticsService(std::string type, bool hearsAll) : type(std::move(type)), hearsAll(hearsAll) {}

    virtual void SetDeviceId(const std::string& userId) = 0;
    virtual void SetInstallData(const InstallData& data) = 0;
    virtual void SendEvent(const std::string& eventName, const AnalyticsParameters& parameters) = 0;
    virtual void SetUserProperty(const std::string& name, const std::string& value) = 0;
};
