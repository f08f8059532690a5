/*
 * Passes events and user properties to AnalyticsProcessor, or stores them while it isn't ready.
 * The public calls all end in SendOrQueue, which adds the new record to the stored queue and then
 * either saves the queue or delivers it whole. Nothing here watches for the processor to become
 * ready: a queue is emptied by the next call of its own kind, so a new event doesn't release
 * waiting properties.
 */
#include "services/analytics/AnalyticsManager.h"

#include "framework/ioc/Services.h"
#include "framework/storage/CustomPlayerPrefs.h"
#include "services/analytics/AnalyticsProcessor.h"

INIT_QUEUE_SERVICE(AnalyticsManager, -999, AnalyticsManager)

static constexpr const char *EVENTS = "analytics_event_cache", *PROPERTIES = "analytics_property_cache";

Ref<AnalyticsManager> AnalyticsManager::Instance() {
    // Looks the service up first, so that later calls share one object and callers can use it
    // before the startup queue has reached it.
    if (Ref<AnalyticsManager> known = Services::AnalyticsManager<AnalyticsManager>()) return known;
    Services::CreateServiceSingleton<AnalyticsManager, AnalyticsManager>();
    return Services::AnalyticsManager<AnalyticsManager>();
}

void AnalyticsManager::SendEvent(const std::string& eventName, const AnalyticsParameters& parameters) {
    SendEventTo("", eventName, parameters);
}
void AnalyticsManager::SetUserProperty(const std::string& name, const std::string& value) {
    SetUserPropertyOf("", name, value);
}
void AnalyticsManager::SendEventTo(const std::string& type, const std::string& eventName,
                                   const AnalyticsParameters& parameters) {
    auto waiting = CustomPlayerPrefs::GetObjectValue<std::vector<CachedEvent>>(EVENTS);
    SendOrQueue(EVENTS, waiting, {type, eventName, parameters});
}
void AnalyticsManager::SetUserPropertyOf(const std::string& type, const std::string& name,
                                         const std::string& value) {
    auto waiting = CustomPlayerPrefs::GetObjectValue<std::vector<CachedUserProperty>>(PROPERTIES);
    // Only the latest value counts.
    std::erase_if(waiting, [&](const auto& one) { return one.type == type && one.name == name; });
    SendOrQueue(PROPERTIES, waiting, {type, name, value});
}

// Works for both kinds of record: the type of Record selects the matching overload of Deliver.
template <class Record>
void AnalyticsManager::SendOrQueue(const char* key, std::vector<Record>& waiting, Record record) {
    waiting.push_back(std::move(record));
    Ref<AnalyticsProcessor> processor = Services::AnalyticsProcessor<AnalyticsProcessor>();
    if (!processor || !processor->IsReady()) {
        // Each call adds one record, so removing one is enough to keep the limit: 201 become 200.
        if (waiting.size() > MAX_QUEUED) waiting.erase(waiting.begin());
        return CustomPlayerPrefs::SetObjectValue(key, waiting);
    }
    // The stored queue is deleted before delivery, so a call made during delivery can't load the
    // same records and send them twice. The loop uses the copy in memory.
    if (CustomPlayerPrefs::HasKey(key)) CustomPlayerPrefs::DeleteKey(key);
    for (const Record& one : waiting) Deliver(*processor, one);
}

void AnalyticsManager::Deliver(AnalyticsProcessor& processor, const CachedEvent& event) {
    processor.SendEvent(event.type, event.eventName, event.parameters);
}
void AnalyticsManager::Deliver(AnalyticsProcessor& processor, const CachedUserProperty& property) {
    processor.SetUserProperty(property.type, property.name, property.value);
}
