/*
 * Exercises a store of values under dotted paths that sits in front of the saved preferences. A
 * value settles on its first read, stays in memory from then on, and reaches the preferences when
 * Set gets true as its third argument. Listeners are told the old and new value of their own path.
 * Preferences and services are shared by the whole process, so the fixture resets them to keep
 * tests apart.
 */
#include <gtest/gtest.h>

#include "dormant/DataStateService.h"
#include "engine/host/Preferences.h"
#include "framework/ioc/Services.h"

namespace {

struct Deck {
    std::string name = "plain";
    float weight = 1;
    RECORD(Deck, name, weight)
};

class DataStateTest : public testing::Test {
protected:
    DataStateTest() { Preferences::Open(""); }
    ~DataStateTest() override {
        Preferences::Open("");
        Services::Reset();
    }
};

}  // namespace

TEST_F(DataStateTest, ValuesAreReadOnceAndListenersNotified) {
    const std::string path = "analytics.shown_interstitials";
    std::vector<std::pair<int, int>> changes;
    DataStateService state;
    // This would add {-1, -1}. The expected list has no such pair, so a change to a child isn't
    // reported to listeners of its parent.
    state.AddListener("analytics", [&](auto&, auto&) { changes.emplace_back(-1, -1); });
    state.AddListener(path, [&](const std::any& old, const std::any& now) {
        changes.emplace_back(std::any_cast<int>(old), std::any_cast<int>(now));
    });

    int value = 1;
    EXPECT_FALSE(state.TryGet(path, value));
    // The default becomes the value: listeners get {0, 5}, where 0 stands for no earlier value,
    // and the 8 saved next is no longer looked at.
    EXPECT_EQ(state.Get(path, 5), 5);
    Preferences::SetInt(path, 8);
    EXPECT_EQ(state.Get(path, 6), 5);
    state.Set(path, 3, true);
    EXPECT_EQ(Preferences::GetInt(path), 3);
    state.Set(path, 4);
    // Setting an equal value still notifies, which gives the pair {4, 4}.
    state.Set(path, 4);
    EXPECT_EQ(Preferences::GetInt(path), 3);
    EXPECT_EQ(changes, (std::vector<std::pair<int, int>>{{0, 5}, {5, 3}, {3, 4}, {4, 4}}));
    EXPECT_THROW(state.Set(path, std::string("text")), std::bad_any_cast);
    EXPECT_EQ(state.Get(path, 0), 4);

    state.Remove("analytics");  // no value of its own: nothing happens
    EXPECT_TRUE(state.TryGet(path, value));
    state.Remove(path);
    EXPECT_FALSE(Preferences::Has(path));
    EXPECT_EQ(state.Get(path, 9), 9);

    state.Set("deck", Deck{}, true);
    EXPECT_EQ(Preferences::GetText("deck"), R"({"name":"plain","weight":1.0})");
    state.Set("none", std::optional<Deck>(), true);
    EXPECT_EQ(Preferences::GetText("none"), "null");
    state.Set("on", true, true);
    EXPECT_EQ(Preferences::GetInt("on"), 1);
    Preferences::SetText("date", "damaged");
    EXPECT_EQ(state.Get("date", DateTime(7)), DateTime(7));
}

TEST_F(DataStateTest, RemovingAValueAlsoRemovesItsChildren) {
    DataState state;
    state.Set("a", 1);
    state.Set("a.b", 2);
    state.Set("a..c", 3);
    // Begins with the same letter but has no dot after it, so it isn't a child of "a" and must
    // survive.
    state.Set("ab", 4);
    state.Remove("a");
    EXPECT_EQ(state.Get<int>("a.b") + state.Get<int>("a..c"), 0);
    EXPECT_EQ(state.Get<int>("ab"), 4);

    int calls = 0;
    auto count = [&](auto&, auto&) { ++calls; };
    // Listeners added from here on belong to "menu". The first change still runs both counters,
    // although Stop is called between them, and the second runs neither: 2 calls.
    state.Listen("menu");
    state.AddListener("ab", count);
    state.AddListener("ab", [&](auto&, auto&) { state.Stop("menu"); });  // takes effect from the next change
    state.AddListener("ab", count);
    state.Set("ab", 5);
    state.Set("ab", 6);
    EXPECT_EQ(calls, 2);
}

TEST_F(DataStateTest, ThereIsOneStateForAll) {
    DataStateService::Instance()->Set("a", 1);
    EXPECT_EQ(DataStateService::Instance()->Get("a", 0), 1);
    EXPECT_EQ(Services::GetService<IDataStateService>(), DataStateService::Instance());
}
