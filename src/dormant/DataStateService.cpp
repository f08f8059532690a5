/*
 * Stores values by path and reports each set value to the listeners of exactly that path. The
 * typed templates turn values into std::any and end up in SetAny. The service owns one DataState
 * and pairs it with the player's data.
 */
#include "dormant/DataStateService.h"

#include <algorithm>

#include "engine/host/Preferences.h"
#include "framework/ioc/Services.h"
#include "framework/startup/InitializableService.h"

INIT_QUEUE_SERVICE(DataStateService, -667, IDataStateService)

void DataState::SetAny(const std::string& valueName, const std::any& oldValue, const std::any& newValue) {
    // Stored before the calls, so a listener that reads the path gets the new value.
    values[valueName] = newValue;
    // The loop runs over copies, so a callback may add or remove listeners; one removed meanwhile
    // is still called.
    for (const StateListener& listener : GetListeners(valueName)) listener.UpdateCallback(oldValue, newValue);
}

// Listeners stay registered and aren't told about the removal.
void DataState::Remove(const std::string& valueName) {
    if (!values.erase(valueName)) return;
    // The dot spares similar names: removing "a.b" also removes "a.b.c", but not "a.bc".
    const std::string below = valueName + ".";
    std::erase_if(values, [&](const auto& value) { return value.first.starts_with(below); });
}

void DataState::AddListener(const std::string& valueName, DataState::UpdateCallback callback) {
    listeners.push_back({std::move(callback), currentGroup, valueName});
}

void DataState::RemoveListener(const std::string& valueName) {
    auto found = std::ranges::find(listeners, valueName, &StateListener::ListenValue);
    if (found != listeners.end()) listeners.erase(found);
}

std::vector<DataState::StateListener> DataState::GetListeners(const std::string& valueName) const {
    std::vector<StateListener> found;
    for (const StateListener& listener : listeners)
        if (listener.ListenValue == valueName) found.push_back(listener);
    return found;
}

void DataState::Stop(const std::string& groupName) {
    // The current group stays selected, so listeners added later still join it.
    std::erase_if(listeners, [&](const StateListener& listener) { return listener.GroupName == groupName; });
}

Ref<DataStateService> DataStateService::Instance() {
    if (auto known = Services::GetService<IDataStateService>()) return known;
    Services::CreateServiceSingleton<IDataStateService, DataStateService>();
    return Services::GetService<IDataStateService>();
}

void DataStateService::Remove(const std::string& path) {
    Preferences::Delete(path);
    state.Remove(path);
}
