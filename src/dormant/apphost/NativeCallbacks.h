#pragma once
// Lets C libraries call back into the game: they get a plain function and a context pointer that identifies
// the callback. Calls with an outdated pointer, or one for another type of callback, do nothing. The callback
// runs on the thread from which the library calls.
//
//     auto done = std::make_shared<BooleanCallbackWrapper>([](bool isDone) { ... });
//     auto [context, callback] = done->GetCallback();
//     library_start(context, callback);

#include <functional>
#include <map>
#include <memory>
#include <mutex>

#include "utils/JsonConvert.h"

enum class CallbackWrapperOptions { None = 0, Transient = 1, Default = Transient };  // transient: called once

class CallbackWrapper : public std::enable_shared_from_this<CallbackWrapper> {
public:
    explicit CallbackWrapper(CallbackWrapperOptions options) : options(options) {}
    virtual ~CallbackWrapper() = default;
    CallbackWrapper(const CallbackWrapper&) = delete;

    // Always returns the same pointer. The callback stays alive until Dispose or, if transient, until it is
    // called.
    void* ToIntPtr() {
        static std::uintptr_t last = 0;
        const std::lock_guard lock(Mutex());
        if (!handle) handle = reinterpret_cast<void*>(++last);
        LiveCallbacks()[handle] = shared_from_this();
        return handle;
    }
    void Dispose() {
        const std::lock_guard lock(Mutex());
        LiveCallbacks().erase(handle);
    }

    template <class T>
    static std::shared_ptr<T> FromIntPtr(void* context) {
        const std::lock_guard lock(Mutex());
        const auto found = LiveCallbacks().find(context);
        if (found == LiveCallbacks().end()) return nullptr;
        const std::shared_ptr<T> wrapper = std::dynamic_pointer_cast<T>(found->second);
        if (!wrapper || wrapper->options == CallbackWrapperOptions::Transient) LiveCallbacks().erase(found);
        return wrapper;
    }

private:
    static std::recursive_mutex& Mutex() {  // recursive: destroying a callback may dispose of another one
        static std::recursive_mutex mutex;
        return mutex;
    }
    static std::map<void*, std::shared_ptr<CallbackWrapper>>& LiveCallbacks() {
        static std::map<void*, std::shared_ptr<CallbackWrapper>> liveCallbacks;
        return liveCallbacks;
    }
    const CallbackWrapperOptions options;
    void* handle = nullptr;
};

template <class... Value>
class TypedCallbackWrapper : public CallbackWrapper {
public:
    struct NativeCallback {
        void* context;
        void (*callback)(void* context, Value... value);
    };
    explicit TypedCallbackWrapper(std::function<void(Value...)> callback,
                                  CallbackWrapperOptions options = CallbackWrapperOptions::Default)
        : CallbackWrapper(options), callback(std::move(callback)) {}

    NativeCallback GetCallback() { return {ToIntPtr(), &Invoke}; }
    static void Invoke(void* context, Value... value) {
        if (auto wrapper = FromIntPtr<TypedCallbackWrapper>(context); wrapper && wrapper->callback)
            wrapper->callback(value...);
    }

private:
    const std::function<void(Value...)> callback;
};

using BooleanCallbackWrapper = TypedCallbackWrapper<bool>;
using Int32CallbackWrapper = TypedCallbackWrapper<std::int32_t>;
using StringCallbackWrapper = TypedCallbackWrapper<const char*>;
using VoidCallbackWrapper = TypedCallbackWrapper<>;

// Makes a callback for JSON texts: `callback` gets the T that the library's text contains. Throws if the text
// isn't valid JSON.
template <class T>
std::shared_ptr<StringCallbackWrapper> JsonCallbackWrapper(std::function<void(const T&)> callback) {
    return std::make_shared<StringCallbackWrapper>([callback = std::move(callback)](const char* json) {
        const std::optional<T> value = JsonConvert::DeserializeObject<T>(json ? json : "");
        if (!value) throw std::runtime_error("the native library returned invalid JSON");
        callback(*value);
    });
}
