/*
 * Keeps one list of subscriptions, which direct calls and scopes share; a scope only remembers the
 * tokens it must remove later. The lock is recursive, because handlers and scopes call back into
 * the aggregator while it is held.
 */
#include "framework/events/EventAggregator.h"

#include <algorithm>

int EventAggregator::SubscribersCount() const {
    std::lock_guard guard(lock);
    return int(subscribers.size());
}

SubscriptionToken EventAggregator::Add(const SubscriptionToken& token) {
    std::lock_guard guard(lock);
    // Destroyed subscribers are swept out only here; until then SubscribersCount includes them.
    std::erase_if(subscribers, [](const SubscriptionToken& one) { return one.IsGone(); });
    if (std::ranges::find(subscribers, token) == subscribers.end()) subscribers.push_back(token);
    return token;
}

SubscriptionToken EventAggregator::TokenOf(const Ref<Referable>& subscriber) {
    SubscriptionToken token;
    if (!subscriber) return token;
    // The cast gives the address of the whole object, so tokens match whichever base it was passed
    // as.
    token.subscriber = dynamic_cast<const void*>(subscriber.Get());
    token.object = subscriber;
    return token;
}

bool EventAggregator::RemoveSubscriber(const SubscriptionToken& token) {
    std::lock_guard guard(lock);
    return token && std::erase(subscribers, token) > 0;
}

SubscriptionToken EventAggregator::Scope::Keep(const SubscriptionToken& token) {
    std::lock_guard guard(eventAggregator->lock);
    if (token && std::ranges::find(tokens, token) == tokens.end()) tokens.push_back(token);
    return token;
}

bool EventAggregator::Scope::RemoveSubscriber(const SubscriptionToken& token) {
    if (!eventAggregator) return false;
    std::lock_guard guard(eventAggregator->lock);
    std::erase(tokens, token);
    return eventAggregator->RemoveSubscriber(token);
}

void EventAggregator::Scope::Dispose() {
    if (!eventAggregator) return;
    std::lock_guard guard(eventAggregator->lock);
    // An equal subscription made outside the scope ends too.
    for (const SubscriptionToken& token : std::exchange(tokens, {})) eventAggregator->RemoveSubscriber(token);
}

EventAggregator& EventDispatcher::Aggregator() {
    // Never deleted, so static destructors can still unsubscribe.
    static auto* aggregator = new EventAggregator;
    return *aggregator;
}

void EventDispatcher::Unsubscribe(const SubscriptionToken& token) {
    Aggregator().RemoveSubscriber(token);
}
