/*
 * Checks small helpers that need no scene: taking links apart, callbacks that are called once,
 * access to members by name, assertion messages and calendar dates. Listener serves two of these
 * groups. Its Hear method is the target of cached callbacks, while its two Describe functions
 * publish a field, a method and properties that the reflection helpers then look up by text. The
 * reflection tests also fix which failures throw and which give an empty result.
 */
#include "dormant/Assertions.h"
#include "dormant/CallbackCache.h"
#include "dormant/DeepLinkParser.h"
#include "dormant/ReflectionHelper.h"
#include "dormant/SerializableDate.h"
#include "engine/SceneTest.h"

namespace {

struct Listener : SettingsAsset {
    static void Describe(Class<Listener>& c) {
        c.Extends<SettingsAsset>();
        // The field and the property lead to the same number, but a write through the field goes
        // past the limit in SetSum.
        c.Field("sum", &Listener::sum);
        c.Method("Clear", &Listener::Clear);
    }
    void Hear(int number) { sum += number; }
    void Clear() { sum = 0; }

    static void DescribeProperties(Properties<Listener>& c) {
        c.Add("Sum", &Listener::Sum, &Listener::SetSum);
        // Without a setter this property can only be read, so asking for a delegate that sets it
        // is an error.
        c.Add("IsSilent", &Listener::IsSilent);
    }
    int Sum() const { return sum; }
    void SetSum(int value) { sum = std::max(value, 0); }
    bool IsSilent() const { return sum == 0; }
    int sum = 0;
};

}  // namespace

TEST(DeepLinkParser, TakesLinksApart) {
    using namespace DeepLinkParser;
    const std::string link = "scheme://host/shop/skins?xid=7&id=5&&flag&id=6&e=a=b";
    EXPECT_EQ(GetPathChunk(link), "shop/skins");
    EXPECT_EQ(*GetSplittedPath(link), (Texts{"shop", "skins"}));
    EXPECT_EQ(GetParameterValue(link, "id"), "5");  // not the end of "xid"
    EXPECT_EQ(GetParameterValue(link, "flag"), "");
    EXPECT_EQ(GetParameterValue(link, "e"), "a=b");
    // As a regular expression this name would be malformed. It counts as plain text and is just
    // not found.
    EXPECT_EQ(GetParameterValue(link, "(["), "");
    // The four are xid, id, flag and e. The empty piece between the two ampersands is dropped, and
    // the second id adds no entry.
    EXPECT_EQ(GetAllParameters(link)->Size(), 4u);
    EXPECT_FALSE(GetSplittedPath("scheme://host"));
    EXPECT_FALSE(GetAllParameters("scheme://host/a"));
}

TEST(CallbackCache, CallsEachOnce) {
    CallbackCache<int> cache;
    Listener a;
    cache.AddCallback("key", {&a, &Listener::Hear});
    // Adding the same target and method again has no effect: the sum below is 3, not 6.
    cache.AddCallback("key", {&a, &Listener::Hear});
    {
        // This listener is destroyed at the end of the block while its callback is still cached,
        // so the call below must pass over it.
        Listener gone;
        cache.AddCallback("key", {&gone, &Listener::Hear});
    }
    EXPECT_TRUE(cache.Call("key", 3));
    // The first call used up the callbacks, so nothing is left to call and the sum stays as it is.
    EXPECT_FALSE(cache.Call("key", 3));
    EXPECT_EQ(a.sum, 3);
    cache.AddCallback("bad", [](int) { throw std::runtime_error("broken"); });
    EXPECT_THROW(cache.Call("bad", 1), std::runtime_error);
    // A callback that throws isn't used up: the exception reaches the caller and the key keeps its
    // callers.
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
    // With false as the last argument, a missing method gives an empty delegate instead of an
    // exception.
    EXPECT_FALSE(CreateDelegateToMethod(type, "Fly", &listener, false));
}

TEST(ReflectionHelper, ReadsAndSetsProperties) {
    using namespace ReflectionHelper;
    Listener listener;
    CreateDelegateToPropertySet<int>(Ref(&listener), "Sum")(4);
    EXPECT_EQ(CreateDelegateToPropertyGet<int>(Ref(&listener), "Sum")(), 4);
    SetPropertyValue(listener, "Sum", -4);  // the setter allows no negative values
    EXPECT_EQ(GetPropertyValue<int>(listener, "Sum"), 0);
    EXPECT_EQ(GetPropertyValue<int>(listener, "Total"), std::nullopt);
    EXPECT_THROW(GetPropertyValue<float>(listener, "Sum"), std::bad_any_cast);
    EXPECT_THROW(CreateDelegateToPropertySet<bool>(Ref(&listener), "IsSilent"), std::invalid_argument);
    EXPECT_FALSE(CreateDelegateToPropertySet<bool>(Ref(&listener), "IsSilent", false));
}

TEST(Assertions, SayWhatWasExpected) {
    using namespace Assertions;
    Assert::AreEquals(3, 3);
    try {
        Assert::AreEquals(3, 4);
        // Reached only if the assertion above did not throw.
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

TEST(SerializableDate, IsADayOfTheCalendar) {
    // The fields run day, month, year, the reverse of DateTime. 29 February exists in 2024, a leap
    // year, but not in 2023, which has to throw and not roll over to 1 March.
    EXPECT_EQ((SerializableDate{29, 2, 2024}.ToDateTime()), DateTime(2024, 2, 29));
    EXPECT_THROW((SerializableDate{29, 2, 2023}.ToDateTime()), std::out_of_range);
}
