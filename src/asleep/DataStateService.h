#pragma once
// Named values in memory, by dotted paths ("analytics.shown_interstitials"). Whoever listens to a path hears
// of every change. A value that isn't in memory is read from the player's data, where its key is the path.

#include <any>

#include "framework/storage/CustomPlayerPrefs.h"

class DataState {
public:
    using UpdateCallback = std::function<void(const std::any& oldValue, const std::any& newValue)>;
    struct StateListener {
        ::DataState::UpdateCallback UpdateCallback;
        std::string GroupName;
        std::string ListenValue;  // the exact path
    };

    // A path keeps the type of its value: another one raises std::bad_any_cast, and nothing changes.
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
    // The value with all below its path; nothing when the path itself has none.
    void Remove(const std::string& valueName);

    // Listeners are told in the order in which they came, also when the value stays what it is.
    void AddListener(const std::string& valueName, UpdateCallback callback);
    void RemoveListener(const std::string& valueName);  // the first one
    std::vector<StateListener> GetListeners(const std::string& valueName) const;
    void Listen(const std::string& groupName) { currentGroup = groupName; }  // of those that come from now on
    void Stop(const std::string& groupName);                                 // takes a whole group away

private:
    void SetAny(const std::string& valueName, const std::any& oldValue, const std::any& newValue);

    std::map<std::string, std::any> values;  // by path, so that what lies below one follows it
    std::vector<StateListener> listeners;
    std::string currentGroup = "default";
};

class DataStateService : public Referable {
public:
    static void Describe(Class<DataStateService>&) {}
    static Ref<DataStateService> Instance();  // the one in the container, made on first use

    // From memory, else from the player's data, else the default; it is in memory from then on.
    template <class T>
    T Get(const std::string& path, const T& defaultValue = {}) {
        T value;
        if (!TryGet(path, value)) state.Set(path, value = ReadFromPrefs(path, defaultValue));
        return value;
    }
    template <class T>
    bool TryGet(const std::string& path, T& value) const {  // from memory alone
        return state.TryGet(path, value);
    }
    template <class T>
    void Set(const std::string& path, const T& value, bool writeToPrefs = false) {
        if (writeToPrefs) WriteToPrefs(path, value);
        state.Set(path, value);
    }
    void Remove(const std::string& path);  // from both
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
using IDataStateService = DataStateService;  // as services ask the container for it
