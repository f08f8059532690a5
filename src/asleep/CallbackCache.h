#pragma once
// Callbacks that wait under a key and are called once, all together.

#include "engine/core/Dictionary.h"
#include "utils/Callable.h"

template <class T>
class CallbackCache {
public:
    using Callback = Callable<T>;

    void AddCallback(const std::string& key, Callback callback) {  // the same one only once
        std::vector<Callback>& waiting = callbacks[key];
        if (std::find(waiting.begin(), waiting.end(), callback) == waiting.end())
            waiting.push_back(std::move(callback));
    }
    // False when nobody waits. An error in one ends the call, and all go on waiting.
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
