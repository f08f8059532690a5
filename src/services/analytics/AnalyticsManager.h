#pragma once
// The door to analytics. What comes before the back ends have started, or before the player has allowed it,
// waits in the player's data, also for the next session, and is told in its order.

#include "services/analytics/AnalyticsService.h"

class AnalyticsProcessor;

class AnalyticsManager : public Referable {
public:
    static constexpr std::size_t MOST_WAITING = 200;  // the oldest go first

    static void Describe(Class<AnalyticsManager>&) {}
    static Ref<AnalyticsManager> Instance();  // made on first use

    void SendEvent(const std::string& eventName, const AnalyticsParameters& parameters = {});
    void SetUserProperty(const std::string& name, const std::string& value);
    // To one back end (EventLog::ANALYTICS, EventLog::ATTRIBUTION). One that didn't start hears nothing.
    void SendEventTo(const std::string& type, const std::string& eventName,
                     const AnalyticsParameters& parameters = {});
    void SetUserPropertyOf(const std::string& type, const std::string& name, const std::string& value);

private:
    struct CachedEvent {
        std::string type, eventName;  // no type: all
        AnalyticsParameters parameters;
        RECORD(CachedEvent, type, eventName, parameters)
    };
    struct CachedUserProperty {
        std::string type, name, value;
        RECORD(CachedUserProperty, type, name, value)
    };
    template <class Record>
    void Take(const char* key, std::vector<Record>& waiting, Record record);
    static void Deliver(AnalyticsProcessor& processor, const CachedEvent& event);
    static void Deliver(AnalyticsProcessor& processor, const CachedUserProperty& property);
};
