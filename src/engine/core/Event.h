#pragma once
// Event<Args...>: calls its handlers in the order in which they subscribed. Handlers that subscribe during a
// call are called from the next time on. Any thread may subscribe and unsubscribe.
//
//     Subscribe(fighter->OnHurt, &HealthBar::Show);            // in a component: until it is disabled
//     fighter->OnHurt.Connect(this, [this](int) { ... });      // elsewhere: until `this` is destroyed

#include <atomic>
#include <functional>
#include <memory>
#include <utility>
#include <vector>

#include "engine/core/Log.h"
#include "engine/core/Ref.h"

// A subscription to an event. Disconnect() ends it.
class Connection {
public:
    Connection() = default;
    void Disconnect() {
        if (auto alive = isOn.lock()) *alive = false;
        isOn.reset();
    }
    bool IsConnected() const {
        auto alive = isOn.lock();
        return alive && *alive;
    }

private:
    friend class EventBase;
    explicit Connection(const std::shared_ptr<std::atomic<bool>>& isOn) : isOn(isOn) {}
    std::weak_ptr<std::atomic<bool>> isOn;
};

// The part of Event that doesn't depend on the arguments: compiled once.
class EventBase {
public:
    bool HasSubscribers() const;
    void Clear();

protected:
    struct Slot {
        explicit Slot(const Ref<const Referable>& owner) : owner(owner) {}
        virtual ~Slot() = default;
        bool IsConnected() const { return owner && isOn; }

        Ref<const Referable> owner;
        std::atomic<bool> isOn = true;
    };
    using List = std::vector<std::shared_ptr<Slot>>;

    EventBase() = default;
    EventBase(const EventBase& other);
    ~EventBase();
    EventBase& operator=(const EventBase& other);

    Connection Add(Slot* slot);  // takes ownership of the slot
    std::shared_ptr<const List> Snapshot() const;

private:
    std::atomic<std::shared_ptr<const List>> slots;
};

template <class... Args>
class Event : public EventBase {
public:
    // Subscribes a function until its owner, such as a component or service, is destroyed.
    Connection Connect(const Ref<const Referable>& owner, std::function<void(Args...)> function) {
        return Add(new FunctionSlot(owner, std::move(function)));
    }
    template <class Owner, class Base>
    Connection Connect(Owner* owner, void (Base::*method)(Args...)) {
        return Connect(static_cast<const Referable*>(owner),
                       [owner, method](Args... args) { (owner->*method)(args...); });
    }

    // If a handler throws, the error is logged and the other handlers are still called.
    void Raise(Args... args) const {
        auto snapshot = Snapshot();
        if (!snapshot) return;
        for (const auto& slot : *snapshot)
            if (slot->IsConnected())
                TryRun("event", [&] { static_cast<const FunctionSlot&>(*slot).function(args...); });
    }
    void operator()(Args... args) const { Raise(args...); }

private:
    struct FunctionSlot : Slot {
        FunctionSlot(const Ref<const Referable>& owner, std::function<void(Args...)> function)
            : Slot(owner), function(std::move(function)) {}
        std::function<void(Args...)> function;
    };
};
