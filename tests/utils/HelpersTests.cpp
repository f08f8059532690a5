/*
 * Covers small helpers: times, Roman numerals, rotated sizes, readable type names and the
 * forwarding of physics contacts to handlers.
 */
#include "engine/SceneTest.h"
#include "utils/ObserverPhysics.h"
#include "utils/TypeNameHelper.h"
#include "utils/UtilityFunctions.h"

TEST(UtilityFunctions, WriteTimesAndNumbers) {
    using namespace UtilityFunctions;
    // Replaces the global text lookup, so that the day unit is "d" in any language; it is put back
    // below.
    const auto language = std::exchange(localizedText, [](const std::string&) { return std::string("d"); });
    // Days round up, so 86401 seconds make 2. From 86400 seconds on, the flag decides between days
    // alone and days with the rest: 90000 is one day and 3600 seconds.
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
    // A quarter turn swaps width and height, up to rounding in the sine and cosine.
    const Vector2 turned = GetRotatedRect({2, 1}, 90);
    EXPECT_NEAR(turned.x, 1, 1e-5f);
    EXPECT_NEAR(turned.y, 2, 1e-5f);
}

namespace {

template <class A, class B>
struct Pair {};

using HelpersTest = SceneTest;

}  // namespace

TEST(TypeNameHelper, WritesTypesAsPeopleDo) {
    using TypeNameHelper::GetTypeDisplayName;
    EXPECT_EQ(GetTypeDisplayName(typeid(int), false), "int");
    EXPECT_EQ(GetTypeDisplayName(typeid(Pair<std::string, Pair<unsigned char, DateTime::Kind>>)),
              "Pair<string, Pair<byte, DateTime.Kind>>");
    // With false, a nested type loses the name of its outer class.
    EXPECT_EQ(GetTypeDisplayName(typeid(Pair<int, DateTime::Kind>), false), "Pair<int, Kind>");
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
        // Must stay the last statement: the assignment may destroy this lambda and its captures.
        observer->EventCollisionEnter = nullptr;  // handlers may remove themselves
    };
    observer->EventCollisionStay = [&](const Contact&) { ++stays; };
    Pass(1);
    EXPECT_EQ(begins, 1);
    // Contact is reported again and again while it lasts, even though the other handler is gone.
    EXPECT_GT(stays, 10);
}
