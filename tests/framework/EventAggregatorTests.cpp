/*
 * Publishes small events through an EventAggregator and compares the trace that the handlers leave
 * in one global list. Ear and Spy implement handler interfaces, while other tests subscribe by
 * type, with a function, through a scope or through the static EventDispatcher. TakeEvents empties
 * the list as it returns it, so a check sees just what was handled since the last take.
 */
#include "framework/events/EventAggregator.h"

#include <gmock/gmock.h>

namespace {

struct Sound : IEvent {
    int volume = 0;
};
// Names Sound as its BaseEvent. An Ear has no handler for Music, yet it records one as "sound 0".
struct Music : Sound {
    using BaseEvent = Sound;
};
struct Light : IEvent {};

std::vector<std::string> handled;

class Ear : public Referable, public IEventSubscriber<Sound>, public IEventSubscriber<Light> {
public:
    Task<> OnHandleEventAsync(const Sound& sound) override {
        handled.push_back("sound " + ToText(sound.volume));
        return Task<>::Completed();
    }
    Task<> OnHandleEventAsync(const Light&) override {
        handled.push_back("light");
        return Task<>::Completed();
    }
};
class Spy : public Referable, public IEventSubscriber<IEvent> {
public:
    Task<> OnHandleEventAsync(const IEvent&) override {
        handled.push_back("spy");
        return Task<>::Completed();
    }
};

Sound Loud(int volume) {
    Sound sound;
    sound.volume = volume;
    return sound;
}

class EventAggregatorTest : public testing::Test {
protected:
    std::vector<std::string> TakeEvents() { return std::exchange(handled, {}); }
    EventAggregator hub;
};

}  // namespace

TEST_F(EventAggregatorTest, ObjectsGetAllEventsThatTheyHandle) {
    Ear ear;
    Spy spy;
    hub.AddSubscriber(&ear);
    hub.AddSubscriber(&spy);
    // A second subscription of the same object is ignored: the count stays 2, and the ear hears
    // each event once.
    hub.AddSubscriber(&ear);
    EXPECT_EQ(hub.SubscribersCount(), 2);
    hub.PublishEventAsync(Loud(3));
    hub.PublishEventAsync(Music());
    hub.PublishEventAsync(Light());
    // The spy handles IEvent and so gets all three events, each time after the ear, which
    // subscribed first.
    EXPECT_EQ(TakeEvents(), (Texts{"sound 3", "spy", "sound 0", "spy", "light", "spy"}));
    EXPECT_TRUE(hub.RemoveSubscriber(&ear));
    EXPECT_FALSE(hub.RemoveSubscriber(&ear));
    EXPECT_TRUE(hub.PublishEventAsync(Loud(1)).IsCompleted());
    EXPECT_EQ(TakeEvents(), (Texts{"spy"}));
}

TEST_F(EventAggregatorTest, TypedSubscribersGetExactlyOneType) {
    auto ear = std::make_unique<Ear>();
    hub.AddSubscriber<Sound>(ear.get());
    // One object counts once per type, but the same function added twice below is called twice.
    // Music reaches neither, as typed subscriptions ignore derived events.
    hub.AddSubscriber<Sound>(ear.get());
    std::function<Task<>(const Sound&)> function = [](const Sound&) {
        handled.push_back("function");
        return Task<>::Completed();
    };
    auto first = hub.AddSubscriber(function);
    hub.AddSubscriber(function);
    hub.PublishEventAsync(Loud(1));
    hub.PublishEventAsync(Music());
    EXPECT_EQ(TakeEvents(), (Texts{"sound 1", "function", "function"}));
    EXPECT_TRUE(hub.RemoveSubscriber(first));
    ear.reset();  // destroyed without unsubscribing
    hub.PublishEventAsync(Loud(1));
    EXPECT_EQ(TakeEvents(), (Texts{"function"}));
}

TEST_F(EventAggregatorTest, TheTaskEndsWithTheLastHandler) {
    const TaskSource<> slow, failing;
    hub.AddSubscriber(std::function<Task<>(const Light&)>([&](const Light&) { return failing; }));
    hub.AddSubscriber(std::function<Task<>(const Light&)>([&](const Light&) { return slow; }));
    Task<> all = hub.PublishEventAsync(Light());
    failing.Fail(std::make_exception_ptr(std::runtime_error("dark")));
    // One handler has failed but the other still runs, so the common task stays open. The error
    // comes out of Get once `slow` is complete.
    EXPECT_FALSE(all.IsCompleted());
    slow.Complete();
    EXPECT_THROW(all.Get(), std::runtime_error);
}

TEST_F(EventAggregatorTest, AScopeTakesItsSubscribersAway) {
    Ear direct, scoped;
    hub.AddSubscriber<Light>(&direct);
    {
        auto scope = hub.CreateScope();
        scope.AddSubscriber(Ref<Referable>(&scoped));
        EXPECT_EQ(hub.SubscribersCount(), 2);
        scope.Dispose();
        EXPECT_EQ(hub.SubscribersCount(), 1);
        // A disposed scope can be used again. What it holds now ends with the block, so only
        // `direct` hears the last event.
        scope.AddSubscriber(Ref<Referable>(&scoped));
        scope.AddSubscriber<Light>(&scoped);
        EXPECT_TRUE(scope.RemoveSubscriber<Light>(&scoped));
        EXPECT_EQ(scope.SubscribersCount(), 1);
    }
    hub.PublishEventAsync(Light());
    EXPECT_EQ(TakeEvents(), (Texts{"light"}));
}

TEST_F(EventAggregatorTest, SubscribersMayBeRemovedDuringAnEvent) {
    // Captured by reference, because it gets its token only after the first handler has been made.
    SubscriptionToken second;
    auto first = EventDispatcher::Subscribe<Light>([&](const Light&) {
        handled.push_back("first");
        EventDispatcher::Unsubscribe(second);
    });
    second = EventDispatcher::Subscribe<Light>([](const Light&) { handled.push_back("second"); });
    EventDispatcher::Dispatch(Light());
    EventDispatcher::Dispatch(Light());
    // A handler removed during a dispatch is still called in that round and is missing from the
    // next one.
    EXPECT_EQ(TakeEvents(), (Texts{"first", "second", "first"}));
    // The handler refers to the local `second`, so it must not stay subscribed after the test.
    EventDispatcher::Unsubscribe(first);
}
