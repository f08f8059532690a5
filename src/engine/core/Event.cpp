#include "engine/core/Event.h"

#include <algorithm>

EventBase::EventBase(const EventBase& other) : slots(other.slots.load()) {}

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
    return list && std::any_of(list->begin(), list->end(), [](const auto& slot) { return slot->IsOn(); });
}

void EventBase::Add(std::shared_ptr<Slot> slot) {
    Change([&](List& list) { list.push_back(slot); });
}

void EventBase::Remove(const Ref<const Referable>& owner, const MethodIdentity& method) {
    Change([&](List& list) {
        auto isIt = [&](const auto& slot) { return slot->owner == owner && slot->method == method; };
        auto found = std::find_if(list.begin(), list.end(), isIt);
        if (found != list.end()) list.erase(found);
    });
}

// Lists are never changed, only replaced: somebody may be walking them. Drops who has gone.
void EventBase::Change(const std::function<void(List&)>& change) {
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
