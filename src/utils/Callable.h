#pragma once
// A function object that can be compared: a method of an object, or a function with a name. Two are equal if
// they have the same method and object, or the same name. If the object has been destroyed, a call does
// nothing.

#include <cstring>
#include <functional>
#include <string>

#include "engine/core/Class.h"

template <class... Args>
class Callable {
public:
    template <class T, class Base>
    Callable(T* receiver, void (Base::*method)(Args...)) : receiver(receiver), type(&typeid(T)) {
        static_assert(sizeof(method) <= sizeof(identity));
        std::memcpy(identity.data(), &method, sizeof(method));
        if constexpr (std::is_base_of_v<Referable, T>)
            call = [target = Ref<T>(receiver), method](Args... args) {
                if (T* alive = target.Get()) (alive->*method)(args...);
            };
        else
            call = [receiver, method](Args... args) { (receiver->*method)(args...); };
    }
    Callable(std::function<void(Args...)> function, std::string name = "")
        : name(std::move(name)), call(std::move(function)) {}
    template <class F>
    requires(std::is_invocable_v<F, Args...> && !std::is_same_v<std::decay_t<F>, Callable>)
    Callable(F function) : Callable(std::function<void(Args...)>(std::move(function))) {}

    void operator()(Args... args) const { call(args...); }
    explicit operator bool() const { return bool(call); }
    // Functions without a name are never equal.
    friend bool operator==(const Callable& a, const Callable& b) {
        return a.receiver == b.receiver && a.identity == b.identity && a.name == b.name &&
               (a.receiver || !a.name.empty());
    }
    std::string Text() const { return type ? "a method of " + ClassInfo::NameOf(*type) : name; }

private:
    const void* receiver = nullptr;
    const std::type_info* type = nullptr;  // of the receiver
    std::array<unsigned char, 2 * sizeof(void*)> identity{};
    std::string name;
    std::function<void(Args...)> call;
};
