#pragma once
// Named values in memory, by dotted paths ("analytics.shown_interstitials"). Listeners are called when the
// value of their path is set. A value that isn't in memory yet is read from the player's data, where its path
// is the key.

#include <any>

#include "framework/storage/CustomPlayerPrefs.h"

class DataState {
public:
    using UpdateCallback = std::function<void(const std::any& oldValue, const std::any& newValue)>;
    struct StateListener {
        ::DataState::UpdateCallback UpdateCallback;
        std::string GroupName;
        std::string ListenValue;  // path of the value; changes to values below it don't count
    };

    // A value keeps its type: setting one of another type throws std::bad_any_cast and changes nothing.
    template <class T>
    void Set(const std::string& valueName, const T& value) {
        SetAny(valueName, Get<T>(valueName), value);
    }
    template <class T>
    bool TryGet(const std::string& valueName, T& value) const {
        auto found = values.find(valueName);
        value = found == values.end() ? T{} : std::any_cast<T>(found->second);
        return found != values.end();
    }
    template <class T>
    T Get(const std::string& valueName) const {
        T value;
        TryGet(valueName, value);
        return value;
    }
    // Removes the value and all values below its path. Does nothing if the path itself has no value.
    void Remove(const std::string& valueName);

    // Listeners are called in the order in which they were added, even if the new value equals the old one.
    void AddListener(const std::string& valueName, UpdateCallback callback);
    void RemoveListener(const std::string& valueName);  // removes the first listener of this path
    std::vector<StateListener> GetListeners(const std::string& valueName) const;
    // Listeners that are added from now on belong to this group.
    void Listen(const std::string& groupName) { currentGroup = groupName; }
    void Stop(const std::string& groupName);  // removes a group's listeners

private:
    void SetAny(const std::string& valueName, const std::any& oldValue, const std::any& newValue);

    std::map<std::string, std::any> values;  // by path
    std::vector<StateListener> listeners;
    std::string currentGroup = "default";
};

class DataStateService : public Referable {
public:
    static void Describe(Class<DataStateService>&) {}
    static Ref<DataStateService> Instance();  // from the service container; created on first use

    // Returns the value from memory, else from the player's data, else the default, and keeps it in memory.
    template <class T>
    T Get(const std::string& path, const T& defaultValue = {}) {
        T value;
        if (!TryGet(path, value)) state.Set(path, value = ReadFromPrefs(path, defaultValue));
        return value;
    }
    template <class T>
    bool TryGet(const std::string& path, T& value) const {  // only looks in memory
        return state.TryGet(path, value);
    }
    template <class T>
    void Set(const std::string& path, const T& value, bool writeToPrefs = false) {
        if (writeToPrefs) WriteToPrefs(path, value);
        state.Set(path, value);
    }
    void Remove(const std::string& path);  // from memory and from the player's data
    void AddListener(const std::string& valueName, DataState::UpdateCallback callback) {
        state.AddListener(valueName, std::move(callback));
    }
    void RemoveListener(const std::string& valueName) { state.RemoveListener(valueName); }

private:
    template <class T>
    static T ReadFromPrefs(const std::string& key, const T& defaultValue) {
        if constexpr (std::is_same_v<T, int>)
            return CustomPlayerPrefs::GetInt(key, defaultValue);
        else if constexpr (std::is_same_v<T, float>)
            return CustomPlayerPrefs::GetFloat(key, defaultValue);
        else if constexpr (std::is_same_v<T, std::string>)
            return CustomPlayerPrefs::GetString(key, defaultValue);
        else if constexpr (std::is_same_v<T, bool>)
            return CustomPlayerPrefs::GetBool(key, defaultValue);
        else if constexpr (std::is_same_v<T, DateTime>)
            return CustomPlayerPrefs::GetDateTime(key, defaultValue);
        else
            return CustomPlayerPrefs::GetObjectValue<T>(key, defaultValue);
    }
    template <class T>
    static void WriteToPrefs(const std::string& key, const T& value) {
        if constexpr (std::is_same_v<T, int>)
            CustomPlayerPrefs::SetInt(key, value);
        else if constexpr (std::is_same_v<T, float>)
            CustomPlayerPrefs::SetFloat(key, value);
        else if constexpr (std::is_same_v<T, std::string>)
            CustomPlayerPrefs::SetString(key, value);
        else if constexpr (std::is_same_v<T, bool>)
            CustomPlayerPrefs::SetBool(key, value);
        else if constexpr (std::is_same_v<T, DateTime>)
            CustomPlayerPrefs::SetDateTime(key, value);
        else
            CustomPlayerPrefs::SetString(key, WriteJson(Value<T>::Write(value)));
    }

    DataState state;
};
using IDataStateService = DataStateService;  // the type under which the service is registered
