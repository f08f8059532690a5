#pragma once
// Entry point for analytics. Until the back ends have started and the consent question is settled, events are
// queued in the player's data, even across sessions. After that, they are sent in order.

#include "services/analytics/AnalyticsService.h"

class AnalyticsProcessor;

class AnalyticsManager : public Referable {
public:
    static constexpr std::size_t MAX_QUEUED = 200;  // if there are more, the oldest are dropped

    static void Describe(Class<AnalyticsManager>&) {}
    static Ref<AnalyticsManager> Instance();  // made on first use

    void SendEvent(const std::string& eventName, const AnalyticsParameters& parameters = {});
    void SetUserProperty(const std::string& name, const std::string& value);
    // Sends to one back end only: type is EventLog::ANALYTICS or EventLog::ATTRIBUTION. If that back end
    // didn't start, the event is lost.
    void SendEventTo(const std::string& type, const std::string& eventName,
                     const AnalyticsParameters& parameters = {});
    void SetUserPropertyOf(const std::string& type, const std::string& name, const std::string& value);

private:
    struct CachedEvent {
        std::string type, eventName;  // type "": all back ends
        AnalyticsParameters parameters;
        RECORD(CachedEvent, type, eventName, parameters)
    };
    struct CachedUserProperty {
        std::string type, name, value;
        RECORD(CachedUserProperty, type, name, value)
    };
    template <class Record>
    void SendOrQueue(const char* key, std::vector<Record>& waiting, Record record);
    static void Deliver(AnalyticsProcessor& processor, const CachedEvent& event);
    static void Deliver(AnalyticsProcessor& processor, const CachedUserProperty& property);
};
