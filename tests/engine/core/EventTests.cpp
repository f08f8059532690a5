#include "engine/core/Event.h"

#include <gtest/gtest.h>

#include <thread>

#include "engine/Logged.h"

namespace {

struct Listener : Referable {
    explicit Listener(std::string& said, std::string name = "a") : said(said), name(std::move(name)) {}
    void Hear(int number) { said += name + ToText(number); }
    void Fail(int) { throw std::runtime_error("deaf"); }
    std::string& said;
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
    std::string Raised(int number) {
        said.clear();
        event(number);
        return said;
    }
    std::string said;
    Event<int> event;
};

TEST_F(EventTest, CallsInOrderAndAsOftenAsConnected) {
    Listener a(said);
    Derived b(said, "b");
    Connection first = event.Connect(&a, &Listener::Hear), second = event.Connect(&b, &Derived::Hear),
               third = event.Connect(&a, &Listener::Hear);
    EXPECT_EQ(Raised(1), "a1b1a1");
    first.Disconnect();
    EXPECT_EQ(Raised(2), "b2a2");
    second.Disconnect();
    second.Disconnect();
    EXPECT_EQ(Raised(3), "a3");
    third.Disconnect();
    EXPECT_FALSE(event.HasSubscribers());
}

TEST_F(EventTest, ChangesMadeWhileItIsRaisedCountFromTheNextTime) {
    Listener a(said);
    auto b = std::make_unique<Listener>(said, "b");
    event.Connect(&a, [&](int) {
        event.Connect(&a, &Listener::Hear);
        b = nullptr;  // a destroyed listener isn't called
    });
    event.Connect(b.get(), &Listener::Hear);
    EXPECT_EQ(Raised(1), "");
    EXPECT_EQ(Raised(2), "a2");
}

TEST_F(EventTest, ConnectionsEndAtWillOrWithTheirOwner) {
    auto a = std::make_unique<Listener>(said);
    Connection first = event.Connect(a.get(), [&](int) { said += "x"; });
    Connection second = event.Connect(a.get(), [&](int) { said += "y"; });
    EXPECT_EQ(Raised(1), "xy");
    first.Disconnect();
    EXPECT_FALSE(first.IsConnected());
    EXPECT_EQ(Raised(1), "y");
    a = nullptr;
    EXPECT_EQ(Raised(1), "");
    EXPECT_FALSE(event.HasSubscribers());
}

TEST_F(EventTest, AnErrorDoesNotStopTheOtherCalls) {
    Logged log;
    Listener a(said);
    event.Connect(&a, &Listener::Fail);
    event.Connect(&a, &Listener::Hear);
    EXPECT_EQ(Raised(1), "a1");
    EXPECT_TRUE(log.Has("deaf"));
}

TEST_F(EventTest, ThreadsCanSubscribeAtTheSameTime) {
    Listener a(said, "");
    std::vector<std::thread> threads;
    for (int i = 0; i < 4; ++i)
        threads.emplace_back([&] {
            for (int k = 0; k < 100; ++k) {
                event.Connect(&a, &Listener::Hear);
                event.Connect(&a, &Listener::Hear).Disconnect();
            }
        });
    for (std::thread& thread : threads) thread.join();
    EXPECT_EQ(Raised(1).size(), 400u);
}

}  // namespace
