#include "engine/core/Event.h"

#include <algorithm>

EventBase::EventBase(const EventBase& other) : slots(other.slots.load()) {}

EventBase::~EventBase() = default;

EventBase& EventBase::operator=(const EventBase& other) {
    slots = other.slots.load();
    return *this;
}

void EventBase::Clear() {
    slots.store({});
}

std::shared_ptr<const EventBase::List> EventBase::Snapshot() const {
    return slots.load();
}

bool EventBase::HasSubscribers() const {
    auto list = slots.load();
    return list &&
           std::any_of(list->begin(), list->end(), [](const auto& slot) { return slot->IsConnected(); });
}

// Replaces the list instead of changing it, as a running Raise() may still iterate over the old one. Leaves
// out handlers that have unsubscribed.
Connection EventBase::Add(Slot* added) {
    const std::shared_ptr<Slot> slot(added);
    std::shared_ptr<const List> old = slots.load(), changed;
    do {
        auto list = std::make_shared<List>();
        if (old)
            for (const auto& one : *old)
                if (one->IsConnected()) list->push_back(one);
        list->push_back(slot);
        changed = std::move(list);
    } while (!slots.compare_exchange_weak(old, changed));
    return Connection(std::shared_ptr<std::atomic<bool>>(slot, &slot->isOn));
}
