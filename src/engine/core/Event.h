#pragma once
// Event<Args...>: tells its subscribers, in the order in which they came, over a snapshot: who subscribes or
// leaves meanwhile changes the next time. A subscription ends with its receiver. Any thread may subscribe and
// unsubscribe.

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

// What events do whatever they tell: compiled once.
class EventBase {
public:
    bool HasSubscribers() const;
    void Clear();

protected:
    using MethodIdentity = std::array<unsigned char, 2 * sizeof(void*)>;
    struct Slot {
        Slot(const Ref<const Referable>& owner, const MethodIdentity& method)
            : owner(owner), method(method) {}
        virtual ~Slot() = default;
        bool IsOn() const { return owner && isOn; }

        Ref<const Referable> owner;
        MethodIdentity method;
        std::atomic<bool> isOn = true;
    };
    using List = std::vector<std::shared_ptr<Slot>>;

    EventBase() = default;
    EventBase(const EventBase& other);
    EventBase& operator=(const EventBase& other);

    void Add(std::shared_ptr<Slot> slot);
    void Remove(const Ref<const Referable>& owner, const MethodIdentity& method);
    std::shared_ptr<const List> Snapshot() const;

private:
    void Change(const std::function<void(List&)>& change);

    std::atomic<std::shared_ptr<const List>> slots;
};

template <class... Args>
class Event : public EventBase {
public:
    // Subscribing twice calls twice; Unsubscribe takes one away.
    template <class Receiver, class Base>
    void Subscribe(Receiver* receiver, void (Base::*method)(Args...)) {
        Add(std::make_shared<Told>(static_cast<const Referable*>(receiver), Identity(method),
                                   [receiver, method](Args... args) { (receiver->*method)(args...); }));
    }
    template <class Receiver, class Base>
    void Unsubscribe(Receiver* receiver, void (Base::*method)(Args...)) {
        Remove(static_cast<const Referable*>(receiver), Identity(method));
    }

    // A function that belongs to a component or service, and ends with it.
    Connection Connect(const Ref<const Referable>& owner, std::function<void(Args...)> function) {
        auto slot = std::make_shared<Told>(owner, MethodIdentity{}, std::move(function));
        Add(slot);
        return Connection(std::shared_ptr<std::atomic<bool>>(slot, &slot->isOn));
    }

    // An error in one subscriber is logged and spares the others.
    void Raise(Args... args) const {
        auto snapshot = Snapshot();
        if (!snapshot) return;
        for (const auto& slot : *snapshot)
            if (slot->IsOn()) Guarded("event", [&] { static_cast<const Told&>(*slot).function(args...); });
    }
    void operator()(Args... args) const { Raise(args...); }

private:
    struct Told : Slot {
        Told(const Ref<const Referable>& owner, const MethodIdentity& method,
             std::function<void(Args...)> function)
            : Slot(owner, method), function(std::move(function)) {}
        std::function<void(Args...)> function;
    };

    template <class Method>
    static MethodIdentity Identity(Method method) {
        MethodIdentity identity{};
        static_assert(sizeof(method) <= sizeof(identity));
        std::memcpy(identity.data(), &method, sizeof(method));
        return identity;
    }
};
