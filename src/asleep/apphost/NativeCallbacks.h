#pragma once
// Lets libraries that know no objects call the game back: they get a plain function, and a pointer that
// stands for the callback. A pointer that is stale, or another one's, does nothing. A library may call from
// any thread; the callback runs there.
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

    // Always the same. The callback lives until it is disposed of, or has been called when it is transient.
    void* ToIntPtr() {
        static std::uintptr_t last = 0;
        const std::lock_guard lock(Mutex());
        if (!handle) handle = reinterpret_cast<void*>(++last);
        Held()[handle] = shared_from_this();
        return handle;
    }
    void Dispose() {
        const std::lock_guard lock(Mutex());
        Held().erase(handle);
    }

    template <class T>
    static std::shared_ptr<T> FromIntPtr(void* context) {
        const std::lock_guard lock(Mutex());
        const auto found = Held().find(context);
        if (found == Held().end()) return nullptr;
        const std::shared_ptr<T> wrapper = std::dynamic_pointer_cast<T>(found->second);
        if (!wrapper || wrapper->options == CallbackWrapperOptions::Transient) Held().erase(found);
        return wrapper;
    }

private:
    static std::recursive_mutex& Mutex() {  // the last owner of a callback may dispose of another one
        static std::recursive_mutex mutex;
        return mutex;
    }
    static std::map<void*, std::shared_ptr<CallbackWrapper>>& Held() {
        static std::map<void*, std::shared_ptr<CallbackWrapper>> held;
        return held;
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

// Of a text that holds a T. One that can't be read raises an error there.
template <class T>
std::shared_ptr<StringCallbackWrapper> JsonCallbackWrapper(std::function<void(const T&)> callback) {
    return std::make_shared<StringCallbackWrapper>([callback = std::move(callback)](const char* json) {
        const std::optional<T> value = JsonConvert::DeserializeObject<T>(json ? json : "");
        if (!value) throw std::runtime_error("the text is no JSON");
        callback(*value);
    });
}
