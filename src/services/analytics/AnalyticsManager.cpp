#include "services/analytics/AnalyticsManager.h"

#include "engine/host/Preferences.h"
#include "framework/ioc/Services.h"
#include "framework/storage/CustomPlayerPrefs.h"
#include "services/analytics/AnalyticsProcessor.h"

INIT_QUEUE_SERVICE(AnalyticsManager, -999, AnalyticsManager)

static constexpr const char *EVENTS = "analytics_event_cache", *PROPERTIES = "analytics_property_cache";

Ref<AnalyticsManager> AnalyticsManager::Instance() {
    if (Ref<AnalyticsManager> known = Services::AnalyticsManager<AnalyticsManager>()) return known;
    Services::CreateServiceSingleton<AnalyticsManager, AnalyticsManager>();
    return Services::AnalyticsManager<AnalyticsManager>();
}

AnalyticsManager::AnalyticsManager()
    : cachedEvents(CustomPlayerPrefs::GetObjectValue<std::vector<CachedEvent>>(EVENTS)),
      cachedUserProperties(CustomPlayerPrefs::GetObjectValue<std::vector<CachedUserProperty>>(PROPERTIES)) {}

void AnalyticsManager::SendEvent(const std::string& eventName, const AnalyticsParameters& parameters) {
    SendEventTo("", eventName, parameters);
}
void AnalyticsManager::SetUserProperty(const std::string& name, const std::string& value) {
    SetUserPropertyOf("", name, value);
}
void AnalyticsManager::SendEventTo(const std::string& type, const std::string& eventName,
                                   const AnalyticsParameters& parameters) {
    Take(EVENTS, cachedEvents, {type, eventName, parameters});
}
void AnalyticsManager::SetUserPropertyOf(const std::string& type, const std::string& name,
                                         const std::string& value) {
    Take(PROPERTIES, cachedUserProperties, {type, name, value});
}

template <class Record>
void AnalyticsManager::Take(const char* key, std::vector<Record>& waiting, Record record) {
    Ref<AnalyticsProcessor> processor = Services::AnalyticsProcessor<AnalyticsProcessor>();
    if (!processor) {
        waiting.push_back(std::move(record));
        if (waiting.size() > MOST_WAITING) waiting.erase(waiting.begin());
        return CustomPlayerPrefs::SetObjectValue(key, waiting);
    }
    if (!waiting.empty()) {
        for (const Record& one : std::exchange(waiting, {})) Deliver(*processor, one);
        Preferences::Delete(key);
    }
    Deliver(*processor, record);
}

void AnalyticsManager::Deliver(AnalyticsProcessor& processor, const CachedEvent& event) {
    processor.SendEvent(event.type, event.eventName, event.parameters);
}
void AnalyticsManager::Deliver(AnalyticsProcessor& processor, const CachedUserProperty& property) {
    processor.SetUserProperty(property.type, property.name, property.value);
}
