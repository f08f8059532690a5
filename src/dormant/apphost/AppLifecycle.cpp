/*
 * Keeps one vector sorted at insertion, so that walking it needs no sorting. Each walk goes over a
 * copy, so an action may call Add or Remove without invalidating the iterators of the loop.
 */
#include "dormant/apphost/AppLifecycle.h"

#include <algorithm>

void AppLifecycleDispatcher::Add(const Handler& handler, AppHostLayer layer, int order) {
    if (!handler || Contains(handler)) return;
    // Finds the first entry that must come after the new one. An entry with the same layer and
    // order doesn't qualify, so equals stay in the order in which they were added: among orders 0,
    // 5 and 5, a new 5 goes last and a new 3 before the first 5.
    auto place = std::ranges::find_if(descriptors, [&](const Descriptor& other) {
        return other.Layer < layer || (other.Layer == layer && other.Order > order);
    });
    descriptors.insert(place, {handler, layer, order});
}

void AppLifecycleDispatcher::Remove(const Handler& handler) {
    std::erase_if(descriptors, [&](const Descriptor& one) { return one.Handler == handler; });
}

const AppLifecycleDispatcher::Descriptor* AppLifecycleDispatcher::TryGetDescriptor(
    const Handler& handler) const {
    auto found = std::ranges::find(descriptors, handler, &Descriptor::Handler);
    return found == descriptors.end() ? nullptr : &*found;
}

void AppLifecycleDispatcher::EnumerateForward(const Action& action) const {
    for (const Descriptor& one : std::vector(descriptors))
        if (one.Handler) action(*one.Handler);
}

void AppLifecycleDispatcher::EnumerateBackward(const Action& action) const {
    const std::vector<Descriptor> round(descriptors.rbegin(), descriptors.rend());
    for (const Descriptor& one : round)
        if (one.Handler) action(*one.Handler);
}

void AppLifecycleDispatcher::EnumerateBackwardSafely(const Action& action,
                                                     std::vector<std::exception_ptr>& errors) const {
    // The exception is caught inside the action, so the walk goes on with the next handler.
    EnumerateBackward([&](IAppLifecycleHandler& handler) {
        try {
            action(handler);
        } catch (...) {
            errors.push_back(std::current_exception());
        }
    });
}
