#pragma once
// Event<Args...>: tells its subscribers, in the order in which they came, over a snapshot: who subscribes or
// leaves meanwhile changes the next time. A subscription ends with its receiver.

#include <array>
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
        if (auto alive = on.lock()) *alive = false;
        on.reset();
    }
    bool IsOn() const {
        auto alive = on.lock();
        return alive && *alive;
    }

private:
    template <class...>
    friend class Event;
    explicit Connection(const std::shared_ptr<bool>& state) : on(state) {}
    std::weak_ptr<bool> on;
};

template <class... Args>
class Event {
public:
    // Subscribing twice calls twice; Unsubscribe takes one away.
    template <class Receiver, class Base>
    void Subscribe(Receiver* receiver, void (Base::*method)(Args...)) {
        Slot slot;
        slot.owner = OwnerOf(receiver);
        slot.method = Identity(method);
        slot.function = [receiver, method](Args... args) { (receiver->*method)(args...); };
        Edit().push_back(std::move(slot));
    }
    template <class Receiver, class Base>
    void Unsubscribe(Receiver* receiver, void (Base::*method)(Args...)) {
        if (!slots) return;
        Ref<const Referable> owner = OwnerOf(receiver);
        auto& list = Edit();
        for (std::size_t i = 0; i < list.size(); ++i) {
            if (list[i].owner != owner || list[i].method != Identity(method)) continue;
            list.erase(list.begin() + std::ptrdiff_t(i));
            return;
        }
    }

    // A function that belongs to a component or service, and ends with it.
    Connection Connect(const Ref<const Referable>& owner, std::function<void(Args...)> function) {
        Slot slot;
        slot.owner = owner;
        slot.on = std::make_shared<bool>(true);
        slot.function = std::move(function);
        Connection connection(slot.on);
        Edit().push_back(std::move(slot));
        return connection;
    }

    // An error in one subscriber is logged and spares the others.
    void Raise(Args... args) const {
        if (!slots) return;
        auto snapshot = slots;
        for (const Slot& slot : *snapshot)
            if (slot.IsOn()) Guarded("event", [&] { slot.function(args...); });
    }
    void operator()(Args... args) const { Raise(args...); }

    bool HasSubscribers() const {
        if (slots)
            for (const Slot& slot : *slots)
                if (slot.IsOn()) return true;
        return false;
    }
    void Clear() { slots.reset(); }

private:
    using MethodIdentity = std::array<unsigned char, 2 * sizeof(void*)>;
    struct Slot {
        Ref<const Referable> owner;
        MethodIdentity method{};
        std::shared_ptr<bool> on;
        std::function<void(Args...)> function;
        bool IsOn() const { return owner && (!on || *on); }
    };

    template <class Receiver>
    static Ref<const Referable> OwnerOf(Receiver* receiver) {
        return static_cast<const Referable*>(receiver);
    }
    template <class Method>
    static MethodIdentity Identity(Method method) {
        MethodIdentity identity{};
        static_assert(sizeof(method) <= sizeof(identity));
        std::memcpy(identity.data(), &method, sizeof(method));
        return identity;
    }
    // The list to change: a copy when somebody is walking it. Slots whose owner has gone are dropped.
    std::vector<Slot>& Edit() {
        auto list = std::make_shared<std::vector<Slot>>();
        if (slots) {
            list->reserve(slots->size() + 1);
            for (const Slot& slot : *slots)
                if (slot.IsOn()) list->push_back(slot);
        }
        slots = std::move(list);
        return *slots;
    }

    std::shared_ptr<std::vector<Slot>> slots;
};
