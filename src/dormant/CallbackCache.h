#pragma once
// Stores callbacks by key. `Call` runs all callbacks of a key, then removes them.

#include "engine/core/Dictionary.h"
#include "utils/Callable.h"

template <class T>
class CallbackCache {
public:
    using Callback = Callable<T>;

    void AddCallback(const std::string& key, Callback callback) {  // ignored if already stored
        std::vector<Callback>& waiting = callbacks[key];
        if (std::find(waiting.begin(), waiting.end(), callback) == waiting.end())
            waiting.push_back(std::move(callback));
    }
    // False if the key has no callbacks. If a callback throws, the rest aren't called, and all of them stay
    // stored.
    bool Call(const std::string& key, T argument) {
        if (!DoesCallersExist(key)) return false;
        const std::vector<Callback> called = callbacks.At(key);
        for (const Callback& callback : called) callback(argument);
        RemoveAll(key);
        return true;
    }
    bool DoesCallersExist(const std::string& key) const { return callbacks.Contains(key); }
    void RemoveAll(const std::string& key) { callbacks.Remove(key); }

private:
    Dictionary<std::string, std::vector<Callback>> callbacks;
};
