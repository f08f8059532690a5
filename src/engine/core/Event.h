#pragma once
// Event<Args...>: tells its subscribers, in the order in which they came, over a snapshot: who subscribes or
// leaves meanwhile changes the next time. A subscription ends with its receiver. Any thread may subscribe and
// unsubscribe.

#include <algorithm>
#include <array>
#include <atomic>
#include <cstring>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "engine/core/Log.h"
#include "engine/core/Ref.h"

// One subscription that was made with a function; end it at will.
class Connection {
public:
    Connection() = default;
    void End() {
        if (auto alive = isOn.lock()) *alive = false;
        isOn.reset();
    }
    bool IsOn() const {
        auto alive = isOn.lock();
        return alive && *alive;
    }

private:
    template <class...>
    friend class Event;
    explicit Connection(const std::shared_ptr<std::atomic<bool>>& isOn) : isOn(isOn) {}
    std::weak_ptr<std::atomic<bool>> isOn;
};

template <class... Args>
class Event {
public:
    Event() = default;
    Event(const Event& other) : slots(other.slots.load()) {}
    Event& operator=(const Event& other) {
        slots = other.slots.load();
        return *this;
    }

    // Subscribing twice calls twice; Unsubscribe takes one away.
    template <class Receiver, class Base>
    void Subscribe(Receiver* receiver, void (Base::*method)(Args...)) {
        Add(static_cast<const Referable*>(receiver), Identity(method),
            [receiver, method](Args... args) { (receiver->*method)(args...); });
    }
    template <class Receiver, class Base>
    void Unsubscribe(Receiver* receiver, void (Base::*method)(Args...)) {
        Ref<const Referable> owner = static_cast<const Referable*>(receiver);
        Change([&](List& list) {
            auto isIt = [&](const auto& slot) {
                return slot->owner == owner && slot->method == Identity(method);
            };
            auto found = std::find_if(list.begin(), list.end(), isIt);
            if (found != list.end()) list.erase(found);
        });
    }

    // A function that belongs to a component or service, and ends with it.
    Connection Connect(const Ref<const Referable>& owner, std::function<void(Args...)> function) {
        auto slot = Add(owner, {}, std::move(function));
        return Connection(std::shared_ptr<std::atomic<bool>>(slot, &slot->isOn));
    }

    // An error in one subscriber is logged and spares the others.
    void Raise(Args... args) const {
        auto snapshot = slots.load();
        if (!snapshot) return;
        for (const auto& slot : *snapshot)
            if (slot->IsOn()) Guarded("event", [&] { slot->function(args...); });
    }
    void operator()(Args... args) const { Raise(args...); }

    bool HasSubscribers() const {
        auto list = slots.load();
        return list && std::any_of(list->begin(), list->end(), [](const auto& slot) { return slot->IsOn(); });
    }
    void Clear() { slots = nullptr; }

private:
    using MethodIdentity = std::array<unsigned char, 2 * sizeof(void*)>;
    struct Slot {
        Ref<const Referable> owner;
        MethodIdentity method;
        std::function<void(Args...)> function;
        std::atomic<bool> isOn = true;
        bool IsOn() const { return owner && isOn; }
    };
    using List = std::vector<std::shared_ptr<Slot>>;

    template <class Method>
    static MethodIdentity Identity(Method method) {
        MethodIdentity identity{};
        static_assert(sizeof(method) <= sizeof(identity));
        std::memcpy(identity.data(), &method, sizeof(method));
        return identity;
    }
    std::shared_ptr<Slot> Add(const Ref<const Referable>& owner, const MethodIdentity& method,
                              std::function<void(Args...)> function) {
        std::shared_ptr<Slot> slot(new Slot{owner, method, std::move(function)});
        Change([&](List& list) { list.push_back(slot); });
        return slot;
    }
    // Lists are never changed, only replaced: somebody may be walking them. Drops who has gone.
    template <class F>
    void Change(F change) {
        std::shared_ptr<const List> old = slots.load(), changed;
        do {
            auto list = std::make_shared<List>();
            if (old)
                for (const auto& slot : *old)
                    if (slot->IsOn()) list->push_back(slot);
            change(*list);
            changed = std::move(list);
        } while (!slots.compare_exchange_weak(old, changed));
    }

    std::atomic<std::shared_ptr<const List>> slots;
};
