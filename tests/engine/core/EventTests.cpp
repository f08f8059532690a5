/*
 * Tests in which order an Event calls its listeners and when connections end. Listeners append
 * their name and number to one string of the fixture; Raise empties it, raises the event and
 * returns it, so each expected text shows who was called and in what order.
 */
#include "engine/core/Event.h"

#include <gtest/gtest.h>

#include <thread>

#include "engine/Logged.h"

namespace {

struct Listener : Referable {
    explicit Listener(std::string& calls, std::string name = "a") : calls(calls), name(std::move(name)) {}
    void Record(int number) { calls += name + ToText(number); }
    void Fail(int) { throw std::runtime_error("deaf"); }
    // Refers to the fixture's string, which must outlive the listener.
    std::string& calls;
    std::string name;
};
struct Other {
    virtual ~Other() = default;
    int padding = 1;
};
struct Derived : Other, Listener {  // its Listener base isn't at offset 0
    using Listener::Listener;
};

class EventTest : public testing::Test {
protected:
    std::string Raise(int number) {
        calls.clear();
        event(number);
        return calls;
    }
    std::string calls;
    Event<int> event;
};

TEST_F(EventTest, CallsInOrderAndAsOftenAsConnected) {
    Listener a(calls);
    Derived b(calls, "b");
    Connection first = event.Connect(&a, &Listener::Record), second = event.Connect(&b, &Derived::Record),
               third = event.Connect(&a, &Listener::Record);
    EXPECT_EQ(Raise(1), "a1b1a1");
    first.Disconnect();
    EXPECT_EQ(Raise(2), "b2a2");
    second.Disconnect();
    // A second Disconnect must do nothing, above all not remove another connection.
    second.Disconnect();
    EXPECT_EQ(Raise(3), "a3");
    third.Disconnect();
    EXPECT_FALSE(event.HasSubscribers());
}

TEST_F(EventTest, ChangesMadeWhileItIsRaisedCountFromTheNextTime) {
    Listener a(calls);
    auto b = std::make_unique<Listener>(calls, "b");
    // The first raise calls neither the Record added here nor b, whose turn would have come next.
    // The second raise calls the Record from the first but not the one it adds itself, hence a
    // single "a2".
    event.Connect(&a, [&](int) {
        event.Connect(&a, &Listener::Record);
        b = nullptr;  // a destroyed listener isn't called
    });
    event.Connect(b.get(), &Listener::Record);
    EXPECT_EQ(Raise(1), "");
    EXPECT_EQ(Raise(2), "a2");
}

TEST_F(EventTest, ConnectionsEndAtWillOrWithTheirOwner) {
    auto a = std::make_unique<Listener>(calls);
    Connection first = event.Connect(a.get(), [&](int) { calls += "x"; });
    Connection second = event.Connect(a.get(), [&](int) { calls += "y"; });
    EXPECT_EQ(Raise(1), "xy");
    first.Disconnect();
    EXPECT_FALSE(first.IsConnected());
    EXPECT_EQ(Raise(1), "y");
    a = nullptr;
    EXPECT_EQ(Raise(1), "");
    EXPECT_FALSE(event.HasSubscribers());
}

TEST_F(EventTest, AnErrorDoesNotStopTheOtherCalls) {
    Logged log;
    Listener a(calls);
    // Connected first, so that its exception comes before the call that must still happen.
    event.Connect(&a, &Listener::Fail);
    event.Connect(&a, &Listener::Record);
    EXPECT_EQ(Raise(1), "a1");
    EXPECT_TRUE(log.Has("deaf"));
}

TEST_F(EventTest, ThreadsCanSubscribeAtTheSameTime) {
    Listener a(calls, "");
    std::vector<std::thread> threads;
    for (int i = 0; i < 4; ++i)
        threads.emplace_back([&] {
            for (int k = 0; k < 100; ++k) {
                event.Connect(&a, &Listener::Record);
                event.Connect(&a, &Listener::Record).Disconnect();
            }
        });
    for (std::thread& thread : threads) thread.join();
    // Each of 4 threads leaves 100 connections, and each adds just the digit because the name is
    // empty.
    EXPECT_EQ(Raise(1).size(), 400u);
}

}  // namespace
