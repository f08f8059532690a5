/*
 * Covers small helpers for lists, colours, vectors, numbers, times and scene objects, with the
 * weight on edge cases such as empty lists, indices out of range, clamping and rounding. The first
 * groups are plain calls with fixed results, and chance is replaced by a function that the test
 * supplies. The scene tests need the fixture, because they build objects under a root and, for
 * tasks, let frames pass.
 */
#include <set>

#include "dormant/SceneObjectExtensions.h"
#include "dormant/ValueExtensions.h"
#include "engine/SceneTest.h"
#include "engine/render/Particles.h"
#include "engine/ui/Element.h"

using testing::ElementsAre;
using testing::UnorderedElementsAre;
using Ints = std::vector<int>;

// -------------------------------------------------------------------------------------------------- lists

TEST(CollectionExtensions, PickAtRandom) {
    using namespace ArrayExtension;
    std::vector<std::pair<int, int>> draws;
    // Stands in for the random numbers and records the limits it is asked for. The upper limit is
    // exclusive, so max - 1 is the last index.
    const auto last = [&](int min, int max) {
        draws.emplace_back(min, max);
        return max - 1;
    };
    // An empty list gives a default value and draws nothing, which is why `draws` has no entry for
    // it.
    EXPECT_EQ(RandomObject(Ints{}, last), 0);
    EXPECT_EQ(RandomObject(Ints{4, 5}, last), 5);
    Ints two{1, 2};
    // Two elements need a single draw. It gives 1 - 1 = 0, so the last element changes places with
    // the first.
    Shuffle(two, [&](int min, int max) { return last(min, max) - 1; });
    EXPECT_THAT(two, ElementsAre(2, 1));
    EXPECT_THAT(draws, ElementsAre(std::pair(0, 2), std::pair(0, 2)));

    const std::set<int> five{1, 2, 3, 4, 5};
    // At least one object is returned, even for a count of 0. A count above the size returns each
    // object once, and an empty set gives nothing.
    EXPECT_EQ(RandomObjects(five, 0).size(), 1u);
    EXPECT_EQ(RandomObjects(five, 3).size(), 3u);
    EXPECT_THAT(RandomObjects(five, 9), UnorderedElementsAre(1, 2, 3, 4, 5));
    EXPECT_TRUE(RandomObjects(std::set<int>{}, 3).empty());
}

TEST(CollectionExtensions, KeepElementsOnce) {
    using namespace ArrayExtension;
    Ints list{1, 2, 3};
    // An index outside the list is moved to the nearest end: 10 appends the 4 and -4 puts the 0 in
    // front. A value that is already there is refused.
    EXPECT_TRUE(InsertExclusive(list, 10, 4));
    EXPECT_TRUE(InsertExclusive(list, -4, 0));
    EXPECT_FALSE(InsertExclusive(list, 0, 3));
    AddRangeExclusive(list, Ints{4, 5, 5});
    EXPECT_THAT(list, ElementsAre(0, 1, 2, 3, 4, 5));
    // Keeps what is in only one of the lists, from both sides, and doesn't merge duplicates: the 2
    // stays twice.
    EXPECT_THAT(Diff(Ints{1, 2, 2, 3}, Ints{3, 4}), ElementsAre(1, 2, 2, 4));
}

TEST(CollectionExtensions, FillAndSizeBuffers) {
    using namespace ArrayExtension;
    Ints buffer(8, 7);
    // With true a longer buffer is good enough and stays as it is. With false the length must
    // match, so the buffer is replaced by six zeros.
    EXPECT_EQ(EnsureLength(buffer, 6, true).size(), 8u);
    EXPECT_EQ(EnsureLength(buffer, 6, false), Ints(6, 0));
    EXPECT_THAT(FillWith(buffer, [](int i) { return i * i; }), ElementsAre(0, 1, 4, 9, 16, 25));
    int next = 0;
    EXPECT_THAT(InitWith(buffer, [&] { return ++next; }, 3), ElementsAre(1, 2, 3));
    // These functions change the buffer itself and return it. Index 3 is past the end of {1, 2, 3}
    // and is ignored, then index 0 removes the 1.
    EXPECT_THAT(RemoveAt(RemoveAt(buffer, 3), 0), ElementsAre(2, 3));
    std::vector<Ints> grid(2, Ints(2));
    Ints order;
    // The order shows that the first index runs fastest: (0,0), (1,0), (0,1), (1,1). That matters
    // for functions with side effects like this one.
    FillWith(grid, [&](int i, int j) { return order.push_back(10 * i + j), i - j; });
    EXPECT_THAT(order, ElementsAre(0, 10, 1, 11));
    EXPECT_THAT(FillWith(grid, 3), ElementsAre(Ints{3, 3}, Ints{3, 3}));
}

TEST(CollectionExtensions, QueuesAndSets) {
    Ints queue;
    ListExtensions::Enqueue(queue, 1);
    ListExtensions::Enqueue(queue, 2);
    EXPECT_EQ(ListExtensions::Dequeue(queue), 1);
    EXPECT_EQ(ListExtensions::Peek(queue), 2);
    queue.clear();
    EXPECT_THROW(ListExtensions::Dequeue(queue), std::out_of_range);
    // On an empty list Dequeue throws, but Last returns a default value.
    EXPECT_EQ(ListExtensions::Last(queue), 0);

    std::set<int> set;
    HashSetExtensions::AddRange(set, Ints{3, 1, 2, 1});
    // The set is sorted, so index 2 is the 3 even though it was added first. Indices outside the
    // set give a default value.
    EXPECT_EQ(HashSetExtensions::ItemAtIndexLinear(set, 2), 3);
    EXPECT_EQ(HashSetExtensions::ItemAtIndexLinear(set, 3), 0);
    EXPECT_EQ(HashSetExtensions::ItemAtIndexLinear(set, -1), 0);
    // The limits are crossed here, and the lower one wins.
    EXPECT_EQ(NumericExtension::Clamp(5, 10, 0), 10);
    EXPECT_EQ(NumericExtension::Clamp(15, 0, 10), 10);
    // A part that is left out ranks below a part that is 0. One part is too few, five are too
    // many, and empty or negative parts are refused.
    EXPECT_LT(BaseExtension::ToVersion("1.2"), BaseExtension::ToVersion("1.2.0"));
    for (const char* text : {"1", "1.", "1.2.3.4.5", "1.-2"})
        EXPECT_THROW(BaseExtension::ToVersion(text), std::invalid_argument) << text;
}

// -------------------------------------------------------------------------------------------------- values

TEST(ValueExtensions, Colours) {
    using namespace Color32Extension;
    // As a number, alpha is the highest byte, followed by red, green and blue. The text form below
    // puts alpha last, so the two can't be mixed.
    EXPECT_EQ(ToUInt({1, 2, 3, 4}), 0x04010203u);
    EXPECT_EQ(ToColor32(0x04010203), (Color32{1, 2, 3, 4}));
    EXPECT_EQ(ToHex(Color32{255, 0, 16, 128}), "#FF001080");
    // Parts are rounded and clamped: 0.5 * 255 = 127.5 becomes 80 and 2 becomes FF.
    EXPECT_EQ(ToHex(Color{0.5f, 0, 2, 1}), "#8000FFFF");
    // Red stops at 255 instead of wrapping round, and alpha isn't shifted.
    EXPECT_EQ(Shift(Color32{250, 10, 0, 7}, 10), (Color32{255, 20, 10, 7}));
    const std::pair<Color, float> hues[] = {
        {{1, 0, 0}, 0}, {{0, 1, 0}, 120}, {{0, 0, 1}, 240}, {{1, 0, 1}, 300}, {{0.3f, 0.3f, 0.3f}, 0}};
    for (const auto& [color, hue] : hues) EXPECT_FLOAT_EQ(GetHue(color), hue);
    // This is the saturation of the HSL model: with its brightest part at full strength, a pale
    // red still has 1, where HSV would give about 0.5. Grey gives 0.
    EXPECT_FLOAT_EQ(GetSaturation(Color32{255, 128, 128}), 1);
    EXPECT_EQ(GetSaturation(Color{0.3f, 0.3f, 0.3f}), 0);
}

TEST(ValueExtensions, VectorsAndNumbers) {
    using namespace VectorExtension;
    EXPECT_EQ(Add(Vector3(1, 2, 3), Vector2(1, 1)), Vector3(2, 3, 3));
    EXPECT_EQ(Sub(Vector2(1, 2), Vector3(1, 1, 9)), Vector2(0, 1));
    EXPECT_EQ(Translate(Vector2(1, 2), 1, 1, 5), Vector3(2, 3, 5));
    EXPECT_EQ(FlipY(Vector3(1, 2, 3)), Vector3(1, -2, 3));
    // A distance equal to the tolerance is already too far.
    EXPECT_FALSE(CompareTo(Vector2(0, 0), Vector2(0, 0.5f), 0.5f));
    // Cuts digits off towards zero, where rounding would give -1.8.
    EXPECT_EQ(NumericExtension::Cut(-1.789f, 1), -1.7f);
    // In C++ -3 % 2 is -1, so a comparison of the remainder with 1 would fail here.
    EXPECT_TRUE(NumericExtension::IsOdd(-3));
    // Rounds to tens with halves going up, as 25 to 30 shows. The -7 stays as it is instead of
    // becoming -10.
    for (const auto& [value, rounded] : {std::pair(10, 10), {-7, -7}, {11, 10}, {15, 20}, {25, 30}})
        EXPECT_EQ(IntExtension::RoundInt(value), rounded);
    // Values up to and including 1000 are written out without their fraction. Above that, 1500
    // keeps one decimal and 150000 has none.
    const std::pair<float, const char*> numbers[] = {{999.9f, "999"},  {1000, "1000"},   {1500, "1.5K"},
                                                     {150000, "150K"}, {2.5e6f, "2.5M"}, {3e9f, "3.0KKK"}};
    for (const auto& [value, text] : numbers) EXPECT_EQ(FloatExtension::GetShortNumberValue(value), text);

    EXPECT_EQ(Vector2i::FromText(Vector2i{3, -4}.ToString()), (Vector2i{3, -4}));
    // A part that isn't a number counts as 0, but a wrong number of parts gives up the whole text.
    EXPECT_EQ(Vector2i::FromText("x 2"), (Vector2i{0, 2}));
    EXPECT_EQ(Vector2i::FromText("1 2 3"), Vector2i::zero);
}

TEST(ValueExtensions, Times) {
    using namespace TimeSpanExtension;
    const TimeSpan long_ = TimeSpan::FromSeconds(3 * 86400 + 4 * 3600 + 5 * 60 + 6);
    EXPECT_EQ(ToHHMMSS(long_), "04:05:06");
    EXPECT_EQ(ToMMSS(long_), "05:06");
    // Hours are turned into minutes, 4 * 60 + 5 = 245, but the three days are dropped. The next
    // format counts them as hours, 3 * 24 + 4 = 76.
    EXPECT_EQ(ToTimerString(long_), "245:06");
    EXPECT_EQ(ToShortTimeString(long_), "76:05:06");
    EXPECT_EQ(ToHHMMSS(TimeSpan::FromSeconds(-5)), "00:00:00");
    EXPECT_EQ(ToHHMM(TimeSpan()), "00:00");
}

// --------------------------------------------------------------------------------------------------- scene

namespace {
class Mark : public Component {
public:
    static void Describe(Class<Mark>& c) { c.Extends<Component>(); }
};
using SceneObjectExtensions = SceneTest;
}  // namespace

TEST_F(SceneObjectExtensions, SearchUpAndDown) {
    using namespace SceneObjectExtension;
    Ref<SceneObject> root = Scene::Create("root"), first = Scene::Create("first", root),
                     deep = Scene::Create("deep", first), second = Scene::Create("second", root);
    first->SetActive(false);
    Ref<Mark> deepMark = deep->Add<Mark>(), secondMark = second->Add<Mark>();
    // Finds the mark below the inactive object, while the Try form passes over inactive branches
    // and gets the other one.
    EXPECT_EQ(FindComponentInChildren<Mark>(root), deepMark);
    Ref<Mark> active;
    EXPECT_TRUE(TryGetComponentInChildren(root, active));
    EXPECT_EQ(active, secondMark);
    std::vector<Ref<Mark>> all;
    FindComponentsInChildren(root, all);
    EXPECT_THAT(all, ElementsAre(deepMark, secondMark));
    // The mark on `second` itself doesn't count, and its parent has none yet.
    EXPECT_FALSE(GetComponentOnlyInParent<Mark>(second));

    Ref<Mark> rootMark, none;
    // Adds the component if it is missing. The second call finds that one and doesn't add another.
    GetRequiredComponent(root, rootMark);
    EXPECT_EQ(GetRequiredComponent(root, none), rootMark);
    first->Add<Mark>();
    EXPECT_EQ(GetComponentOnlyInParent<Mark>(deep), rootMark);  // skips `first`, which is inactive
    EXPECT_EQ(TransformExtension::FullTransformName(deep), "/root/first/deep");
    EXPECT_FALSE(FindComponentInChildren<Mark>(nullptr));
}

TEST_F(SceneObjectExtensions, PlaceInTheWorld) {
    Ref<SceneObject> root = Scene::Create("root"), child = Scene::Create("child", root);
    root->SetLocalScale({2, 0.5f, 4});
    root->SetPosition({10, 0, 0});
    LoomClassesExtension::SetGlobalScale(child, Vector3(1));
    // The local scale makes up for the parent's: 1 / 2, 1 / 0.5 and 1 / 4.
    EXPECT_EQ(child->LocalScale(), Vector3(0.5f, 2, 0.25f));
    TransformExtension::SetGlobalPositionX(child, 30);
    // The world distance of 30 - 10 = 20 is divided by the parent's scale of 2.
    EXPECT_EQ(child->LocalPosition(), Vector3(10, 0, 0));
    LoomClassesExtension::GlobalReset(child, 5);
    EXPECT_EQ(child->Position(), Vector3(0, 0, 5));
}

TEST_F(SceneObjectExtensions, TasksCallBackWhenTheyAreDone) {
    using namespace AsyncOperationExtension;
    // Starts with a fresh shared behaviour instead of one that an earlier test may have left
    // behind.
    LoomSingleton<SharedBehaviour>::Reset();
    std::vector<std::string> done;
    const auto tell = [&](std::string name) { return [&done, name] { done.push_back(name); }; };
    bool isLoaded = false;
    // The condition already holds, so the callback runs before StartTimedTask returns, without
    // waiting for a frame.
    StartTimedTask([] { return true; }, tell("at once"));
    StartTimedTask([&] { return isLoaded; }, tell("operation"));
    TimedTask stopped = StartTimedTask([&] { return isLoaded; }, tell("stopped"));
    // A coroutine made from a lambda refers to the lambda object, which is a temporary here.
    // KeepCaptures keeps it alive until the routine has ended.
    StartTimedTask(KeepCaptures([]() -> Routine { co_await Seconds(0.1); }), tell("routine"));
    EXPECT_EQ(done, (Texts{"at once"}));
    Pass(0.2);
    StopTimedTask(stopped);
    // Stopping a task again does nothing. Its callback stays silent even though its condition
    // becomes true below.
    StopTimedTask(stopped);
    isLoaded = true;
    Frame();
    EXPECT_EQ(done, (Texts{"at once", "routine", "operation"}));
}
