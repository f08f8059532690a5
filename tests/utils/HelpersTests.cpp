#include "engine/SceneTest.h"
#include "utils/Assertions.h"
#include "utils/CallbackCache.h"
#include "utils/DeepLinkParser.h"
#include "utils/ObserverPhysics.h"
#include "utils/ReflectionHelper.h"
#include "utils/SerializableDate.h"
#include "utils/TypeNameHelper.h"
#include "utils/UtilityFunctions.h"

using testing::ElementsAre;

TEST(UtilityFunctions, WriteTimesAndNumbers) {
    using namespace UtilityFunctions;
    const auto language = std::exchange(localizedText, [](const std::string&) { return std::string("d"); });
    const std::pair<std::string, std::string> cases[] = {
        {GetDaysString(0, false), "0d"},
        {GetDaysString(1, true), "1 d"},
        {GetDaysString(86401, true), "2 d"},
        {GetTimeString(3599, false), "00:59:59"},
        {GetTimeString(86399, true), "23:59:59"},
        {GetTimeString(86400, true), "1 d"},
        {GetTimeString(90000, false), "1d 01:00:00"},
        {ToRoman(1994), "MCMXCIV"},
        {ToRoman(3999), "MMMCMXCIX"},
        {ToRoman(4000), "MMMM"},
        {ToRoman(0), ""},
    };
    for (const auto& [is, should] : cases) EXPECT_EQ(is, should);
    localizedText = language;
    const Vector2 turned = GetRotatedRect({2, 1}, 90);
    EXPECT_NEAR(turned.x, 1, 1e-5f);
    EXPECT_NEAR(turned.y, 2, 1e-5f);
}

TEST(DeepLinkParser, TakesLinksApart) {
    using namespace DeepLinkParser;
    const std::string link = "scheme://host/shop/skins?xid=7&id=5&&flag&id=6&e=a=b";
    EXPECT_EQ(GetPathChunk(link), "shop/skins");
    EXPECT_THAT(*GetSplittedPath(link), ElementsAre("shop", "skins"));
    EXPECT_EQ(GetParameterValue(link, "id"), "5");  // not the end of "xid"
    EXPECT_EQ(GetParameterValue(link, "flag"), "");
    EXPECT_EQ(GetParameterValue(link, "e"), "a=b");
    EXPECT_EQ(GetParameterValue(link, "(["), "");
    EXPECT_EQ(GetAllParameters(link)->Size(), 4u);
    EXPECT_FALSE(GetSplittedPath("scheme://host"));
    EXPECT_FALSE(GetAllParameters("scheme://host/a"));
}

namespace {

struct Listener : SettingsAsset {
    static void Describe(Class<Listener>& c) {
        c.Extends<SettingsAsset>();
        c.Field("sum", &Listener::sum);
        c.Method("Clear", &Listener::Clear);
    }
    void Hear(int number) { sum += number; }
    void Clear() { sum = 0; }
    int sum = 0;
};

template <class A, class B>
struct Pair {};

using HelpersTest = SceneTest;

}  // namespace

TEST(CallbackCache, CallsEachOnce) {
    CallbackCache<int> cache;
    Listener a;
    cache.AddCallback("key", {&a, &Listener::Hear});
    cache.AddCallback("key", {&a, &Listener::Hear});
    {
        Listener gone;
        cache.AddCallback("key", {&gone, &Listener::Hear});
    }
    EXPECT_TRUE(cache.Call("key", 3));
    EXPECT_FALSE(cache.Call("key", 3));
    EXPECT_EQ(a.sum, 3);
    cache.AddCallback("bad", [](int) { throw std::runtime_error("broken"); });
    EXPECT_THROW(cache.Call("bad", 1), std::runtime_error);
    EXPECT_TRUE(cache.DoesCallersExist("bad"));
}

TEST(ReflectionHelper, FindsFieldsAndMethods) {
    using namespace ReflectionHelper;
    const ClassInfo& type = ClassOf<Listener>();
    Listener listener;
    SetFieldValue(&type, listener, "sum", 5);
    EXPECT_EQ(*GetFieldValue<int>(&type, listener, "sum"), 5);
    EXPECT_FALSE(GetFieldValue<int>(&type, listener, "total"));
    EXPECT_THROW(GetFieldValue<float>(&type, listener, "sum"), std::bad_cast);
    CreateDelegateToMethod(type, "Clear", &listener)();
    EXPECT_EQ(listener.sum, 0);
    EXPECT_THROW(CreateDelegateToMethod(type, "Fly", &listener), std::invalid_argument);
    EXPECT_FALSE(CreateDelegateToMethod(type, "Fly", &listener, false));
}

TEST(TypeNameHelper, WritesTypesAsPeopleDo) {
    using TypeNameHelper::GetTypeDisplayName;
    EXPECT_EQ(GetTypeDisplayName(typeid(int), false), "int");
    EXPECT_EQ(GetTypeDisplayName(typeid(Pair<std::string, Pair<unsigned char, DateTime::Kind>>)),
              "Pair<string, Pair<byte, DateTime.Kind>>");
    EXPECT_EQ(GetTypeDisplayName(typeid(Pair<int, DateTime::Kind>), false), "Pair<int, Kind>");
}

TEST(Assertions, SayWhatWasExpected) {
    using namespace Assertions;
    Assert::AreEquals(3, 3);
    try {
        Assert::AreEquals(3, 4);
        FAIL();
    } catch (const AssertionException& error) {
        EXPECT_STREQ(error.what(), "Assertion exception.\nExpected: '3'\nBut was: '4'");
        EXPECT_NE(error.StackTrace(), "");
    }
    try {
        Assert::IsTrue(false, "my own");
        FAIL();
    } catch (const AssertionException& error) {
        EXPECT_STREQ(error.what(), "my own");
    }
}

TEST_F(HelpersTest, ContactsReachTheHandlersThatAreSet) {
    Ref<SceneObject> ground = Scene::Create("ground"), ball = Scene::Create("ball");
    ground->Add<BoxCollider>()->Set({1000, 20});
    ball->SetPosition({0, 40, 0});
    ball->Add<CircleCollider>()->Set(10);
    ball->Add<RigidBody>();
    Ref<ObserverPhysics> observer = ball->Add<ObserverPhysics>();
    int begins = 0, stays = 0;
    observer->EventCollisionEnter = [&](const Contact& contact) {
        begins += contact.other->Name() == "ground";
        observer->EventCollisionEnter = nullptr;  // only the first one counts
    };
    observer->EventCollisionStay = [&](const Contact&) { ++stays; };
    Pass(1);
    EXPECT_EQ(begins, 1);
    EXPECT_GT(stays, 10);
}

TEST(SerializableDate, IsADayOfTheCalendar) {
    EXPECT_EQ((SerializableDate{29, 2, 2024}.ToDateTime()), DateTime(2024, 2, 29));
    EXPECT_THROW((SerializableDate{29, 2, 2023}.ToDateTime()), std::out_of_range);
}
