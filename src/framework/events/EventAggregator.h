#pragma once
// Passes events between parts of the game that don't know each other. Subscribers get all events of the type
// that they subscribed to.
//
//     auto token = EventDispatcher::Subscribe<ChangeSoundStateEvent>([](const auto& event) { ... });
//     EventDispatcher::Dispatch(ChangeSoundStateEvent(true, "AdvertisingManager"));

#include <mutex>
#include <typeindex>

#include "engine/core/Ref.h"
#include "framework/Task.h"

// Base of all events. An event that derives from another event must name that one: using BaseEvent = ... .
struct IEvent {};

template <class T>
class IEventSubscriber {
public:
    virtual ~IEventSubscriber() = default;
    virtual Task<> OnHandleEventAsync(const T& event) = 0;
};

// One subscription. If an object subscribes to the same events twice, the tokens are equal.
class SubscriptionToken {
public:
    explicit operator bool() const { return subscriber != nullptr; }
    bool operator==(const SubscriptionToken& other) const {
        return subscriber == other.subscriber && event == other.event;
    }

private:
    friend class EventAggregator;
    bool IsGone() const { return object.GetObjectId() && !object; }

    std::type_index event = typeid(void);  // void: all events that the object handles
    const void* subscriber = nullptr;
    Ref<Referable> object;  // empty for functions
    std::shared_ptr<const std::function<Task<>(const IEvent&)>> function;
};

class EventAggregator : public Referable {
public:
    // Calls the handlers in the order in which they subscribed. Subscribing or unsubscribing inside a handler
    // takes effect with the next event. The task ends when all handlers have. If a handler throws directly,
    // the exception reaches the caller, and the remaining handlers aren't called.
    template <class T>
    Task<> PublishEventAsync(const T& event) {
        std::lock_guard guard(lock);
        std::vector<Task<>> tasks;
        for (const SubscriptionToken& one : std::vector(subscribers)) {
            if (one.IsGone()) continue;
            if (one.function && one.event == typeid(T))
                tasks.push_back((*one.function)(event));
            else if (!one.function)
                HandleBy<T>(*one.object, event, tasks);
        }
        return WhenAll(std::move(tasks));
    }
    int SubscribersCount() const;

    // Subscribes to events of exactly this type: AddSubscriber<SoundEvent>(&listener). Subscribing an object
    // again changes nothing; functions are called as often as they were added.
    template <class T>
    SubscriptionToken AddSubscriber(std::type_identity_t<IEventSubscriber<T>>* subscriber) {
        return subscriber ? Add(TokenOf(subscriber)) : SubscriptionToken();
    }
    template <class T>
    SubscriptionToken AddSubscriber(std::function<Task<>(const T&)> function) {
        if (!function) return {};
        SubscriptionToken token;
        token.event = typeid(T);
        SetFunction<T>(token, std::move(function));
        token.subscriber = token.function.get();
        return Add(token);
    }
    // Subscribes to all events that the object handles as an IEventSubscriber, and to events that derive from
    // them.
    SubscriptionToken AddSubscriber(const Ref<Referable>& subscriber) {
        return subscriber ? Add(TokenOf(subscriber)) : SubscriptionToken();
    }

    bool RemoveSubscriber(const SubscriptionToken& token);
    template <class T>
    bool RemoveSubscriber(std::type_identity_t<IEventSubscriber<T>>* subscriber) {
        return subscriber && RemoveSubscriber(TokenOf(subscriber));
    }
    bool RemoveSubscriber(const Ref<Referable>& subscriber) { return RemoveSubscriber(TokenOf(subscriber)); }

    // Unsubscribes everything that was subscribed through this scope, on Dispose or destruction.
    class Scope {
    public:
        explicit Scope(EventAggregator& eventAggregator) : eventAggregator(&eventAggregator) {}
        Scope(Scope&&) = default;
        ~Scope() { Dispose(); }
        int SubscribersCount() const { return int(tokens.size()); }
        template <class T>
        SubscriptionToken AddSubscriber(std::type_identity_t<IEventSubscriber<T>>* subscriber) {
            return Keep(eventAggregator->AddSubscriber<T>(subscriber));
        }
        template <class T>
        SubscriptionToken AddSubscriber(const T& subscriber) {
            return Keep(eventAggregator->AddSubscriber(subscriber));
        }
        bool RemoveSubscriber(const SubscriptionToken& token);
        template <class T>
        bool RemoveSubscriber(std::type_identity_t<IEventSubscriber<T>>* subscriber) {
            return subscriber && RemoveSubscriber(TokenOf(subscriber));
        }
        bool RemoveSubscriber(const Ref<Referable>& subscriber) {
            return RemoveSubscriber(TokenOf(subscriber));
        }
        void Dispose();

    private:
        SubscriptionToken Keep(const SubscriptionToken& token);
        Ref<EventAggregator> eventAggregator;
        std::vector<SubscriptionToken> tokens;
    };
    Scope CreateScope() { return Scope(*this); }

private:
    template <class T>
    static void SetFunction(SubscriptionToken& token, std::function<Task<>(const T&)> function) {
        static_assert(std::is_base_of_v<IEvent, T>);
        token.function = std::make_shared<const std::function<Task<>(const IEvent&)>>(
            [function = std::move(function)](const IEvent& event) {
                return function(static_cast<const T&>(event));
            });
    }
    template <class T>
    static SubscriptionToken TokenOf(IEventSubscriber<T>* subscriber) {
        SubscriptionToken token;
        token.event = typeid(T);
        token.subscriber = dynamic_cast<const void*>(subscriber);
        token.object = dynamic_cast<Referable*>(subscriber);
        SetFunction<T>(token, [subscriber](const T& event) { return subscriber->OnHandleEventAsync(event); });
        return token;
    }
    static SubscriptionToken TokenOf(const Ref<Referable>& subscriber);
    template <class T, class Event>
    static void HandleBy(Referable& object, const Event& event, std::vector<Task<>>& tasks) {
        if (auto* handler = dynamic_cast<IEventSubscriber<T>*>(&object))
            tasks.push_back(handler->OnHandleEventAsync(event));
        else if constexpr (requires { typename T::BaseEvent; })
            HandleBy<typename T::BaseEvent>(object, event, tasks);
        else if constexpr (!std::is_same_v<T, IEvent>)
            HandleBy<IEvent>(object, event, tasks);
    }
    SubscriptionToken Add(const SubscriptionToken& token);

    mutable std::recursive_mutex lock;
    std::vector<SubscriptionToken> subscribers;
};

// The event aggregator that the whole game shares.
namespace EventDispatcher {

EventAggregator& Aggregator();

template <class T, class Action>
SubscriptionToken Subscribe(Action action) {
    return Aggregator().AddSubscriber(std::function<Task<>(const T&)>([action](const T& event) {
        action(event);
        return Task<>::Completed();
    }));
}
template <class T>
void Dispatch(const T& event) {
    Aggregator().PublishEventAsync(event);
}
void Unsubscribe(const SubscriptionToken& token);

}  // namespace EventDispatcher
