/*
 * Tests the class descriptions that Describe and RECORD provide: reading objects from JSON,
 * copying and writing them, calling methods by name and finding classes by name. Bear is the main
 * subject. It has fields of many kinds, and its Animal base lies at an offset, so a missing
 * pointer adjustment would give wrong values. Failed reads are checked in two ways: the Reader
 * counts the complaints, and Logged keeps their texts.
 */
#include "engine/core/Class.h"

#include <gtest/gtest.h>

#include "engine/Logged.h"

// The values differ from the positions, so mixing up the two shows: Angry is written as 5, not as
// 1.
ENUM(ClassTestMood, Calm = 2, Angry = 5)

namespace {

struct Wound {
    float depth = 1;
    std::string place = "arm";
    static void Describe(Class<Wound>& c) {
        c.Field("depth", &Wound::depth);
        c.Field("place", &Wound::place);
    }
};

// The list given to RECORD has no space after its comma, which the formatter would add. The names
// must come out whole without it.
struct Tight {
    int legs = 1, arms = 2;
    // clang-format off
    RECORD(Tight, legs,arms)
    // clang-format on
};

struct Interface {
    virtual ~Interface() = default;
    long padding = 7;
};

class Animal : public Referable {
public:
    static void Describe(Class<Animal>& c) {
        c.Field("legs", &Animal::legs);
        c.Method("Grow", &Animal::Grow);
    }
    // Described with a pointer to Animal's method, but virtual, so a call by name has to reach
    // Bear's version.
    virtual void Grow() { ++legs; }
    int legs = 4;
};

class Bear : public Interface, public Animal {  // its Animal base isn't at offset 0
public:
    static void Describe(Class<Bear>& c) {
        // Takes over legs and Grow. Fields of the base come first in the written JSON.
        c.Extends<Animal>();
        c.Field("mood", &Bear::mood);
        c.Field("wounds", &Bear::wounds);
        c.Field("names", &Bear::names);
        c.Field("home", &Bear::home);
        c.Field("coat", &Bear::coat);
        c.Field("weight", &Bear::weight);
        c.Field("age", &Bear::age);
        c.Field("born", &Bear::born);
        c.Method("Roar", &Bear::Roar);
    }
    void Grow() override { legs += 10; }
    // Returns a value, unlike Grow, so that calling by name is tested with both kinds of method.
    int Roar() { return roars++; }

    ClassTestMood mood = ClassTestMood::Calm;
    std::vector<Wound> wounds;
    Dictionary<ClassTestMood, std::string> names;
    std::optional<Vector3> home;
    Color coat;
    float weight = 0.1f;
    std::uint8_t age = 3;
    DateTime born;
    int roars = 0;
};

class Cub : public Bear {};  // has no Describe of its own

}  // namespace

TEST(Class, NamesMembersWhateverTheirSpacing) {
    EXPECT_EQ(ClassOf<Tight>().Write(std::make_unique<Tight>().get()), (Json{{"legs", 1}, {"arms", 2}}));
}

namespace forest {
struct Stone : Referable {
    static void Describe(Class<Stone>&) {}
};
}  // namespace forest
namespace river {
struct Stone : Referable {
    static void Describe(Class<Stone>&) {}
};
}  // namespace river

REGISTER(Animal)
REGISTER(Bear)
REGISTER(forest::Stone)
REGISTER(river::Stone)

namespace {

std::unique_ptr<Bear> Make(const ClassInfo& info) {
    return std::unique_ptr<Bear>(dynamic_cast<Bear*>(info.create()));
}

TEST(ClassTest, ReadsCopiesAndWritesTheFieldsOfAllBases) {
    const ClassInfo* info = ClassInfo::Find("Bear");
    ASSERT_TRUE(info);
    auto bear = Make(*info);
    // The last two digits are the alpha value: 0x80 is 128, and 128 / 255 gives the 0.5019608
    // expected below.
    Color::SetNamed("test_red", Color::FromHex("#FF000080"));
    Reader reader("bear.json");
    Json json = ParseJson(R"({"legs": 3, "mood": "Angry", "wounds": [{"depth": 0.3}, {"place": "ear"}],
        "names": {"Calm": "Bruno", "Angry": "Grr"}, "home": [1, 2.5], "coat": "test_red", "weight": 1e3, "age": 255, "born": "2026-05-01T12:00:00Z"})");
    // What the JSON leaves out keeps its default: the first wound stays on the "arm", the second
    // keeps depth 1, and home gets 0 as its third number.
    info->Read(static_cast<Bear*>(bear.get()), json, reader);
    EXPECT_EQ(reader.Complaints(), 0);

    auto copy = Make(*info);
    info->Copy(copy.get(), bear.get(), {});
    // Destroys the original before the copy is written, so the result must come from what the copy
    // itself holds.
    bear = nullptr;
    // An enum field is read by name but written as its number, while enum keys of a dictionary are
    // written as names. A named colour is written as its components.
    EXPECT_EQ(
        WriteJson(info->Write(copy.get())),
        R"({"legs":3,"mood":5,"wounds":[{"depth":0.3,"place":"arm"},{"depth":1.0,"place":"ear"}],)"
        R"("names":{"Calm":"Bruno","Angry":"Grr"},"home":[1.0,2.5,0.0],"coat":{"a":0.5019608,"r":1.0,"g":0.0,"b":0.0},)"
        R"("weight":1000.0,"age":255,"born":"2026-05-01T12:00:00.0000000Z"})");
}

TEST(ClassTest, ComplainsWithFileAndPlaceAndKeepsTheDefault) {
    struct {
        const char* json;
        const char* complaint;
    } cases[] = {
        {R"({"legs": "many"})", "bear.json: legs: expected a number"},
        {R"({"legs": 2.5})", "legs: expected a whole number"},
        {R"({"legs": 3000000000})", "legs: the number must be from -2147483648 to 2147483647"},
        {R"({"age": -1})", "age: the number must be from 0 to 255"},
        {R"({"age": 1e300})", "age: the number must be from 0 to 255"},
        {R"({"legs": 18446744073709551615})", "legs: the number must be from"},
        {R"({"mood": "Sad"})", "mood: unknown name \"Sad\""},
        {R"({"wounds": [{}, {"depht": 1}]})", "wounds/1/depht: Wound has no such field"},
        {R"({"wounds": [{}, 5]})", "wounds/1: expected an object with the fields of Wound"},
        {R"({"home": [1, 2, 3, 4]})", "home: expected at most 3 numbers, not 4"},
        {R"({"born": "May"})", "born: expected a date such as 2026-05-01T12:00:00Z"},
        {R"({"coat": "#12345G"})", "coat: unknown colour \"#12345G\""},
        {"[]", "bear.json: expected an object with the fields of Bear"},
    };
    // Each case has a Logged, a Reader and a Bear of its own, so the count of 1 belongs to that
    // case alone. The complaint may be just a part of the message.
    for (const auto& [text, complaint] : cases) {
        Logged log;
        Reader reader("bear.json");
        Bear bear;
        ClassOf<Bear>().Read(&bear, ParseJson(text), reader);
        EXPECT_EQ(reader.Complaints(), 1) << text;
        // On failure this shows the first logged message, or the JSON if nothing was logged.
        EXPECT_TRUE(log.Has(complaint)) << (log.messages.empty() ? text : log.messages[0]);
        // A refused number must not be stored in a changed form: 2.5 doesn't become 2 in legs, and
        // -1 doesn't wrap to 255 in age.
        EXPECT_EQ(bear.legs, 4);
        EXPECT_EQ(bear.age, 3);
        EXPECT_EQ(bear.mood, ClassTestMood::Calm);
    }
}

TEST(ClassTest, LeavesOutEntriesWhoseKeysCannotBeRead) {
    Logged log;
    Reader reader("save.json");
    Dictionary<ClassTestMood, int> moods;
    Value<Dictionary<ClassTestMood, int>>::Read(moods, ParseJson(R"({"Calm": 1, "Forgotten": 9})"), reader);
    EXPECT_EQ(moods, (Dictionary<ClassTestMood, int>{{ClassTestMood::Calm, 1}}));
    Dictionary<int, int> numbers;
    // A dictionary can also be a list of pairs. A key may be a number or a text that holds one:
    // "0" becomes 0, whereas "none" drops its entry.
    Value<Dictionary<int, int>>::Read(numbers, ParseJson(R"([["0", 1], ["none", 9], [3, 3]])"), reader);
    EXPECT_EQ(numbers, (Dictionary<int, int>{{0, 1}, {3, 3}}));
    // One complaint for "Forgotten" and one for "none", since both reads share the reader.
    EXPECT_EQ(reader.Complaints(), 2);
}

TEST(ClassTest, CallsTheOverrideOfAMethodByName) {
    Bear bear;
    const ClassInfo* info = ClassInfo::Of(bear);
    ASSERT_EQ(info, &ClassOf<Bear>());
    EXPECT_TRUE(info->Call(bear, "Grow"));
    EXPECT_TRUE(info->Call(bear, "Roar"));
    EXPECT_FALSE(info->Call(bear, "Fly"));
    // 4 + 10 shows that Bear's override ran; Animal's version would have given 5.
    EXPECT_EQ(bear.legs, 14);
    EXPECT_EQ(bear.roars, 1);
}

TEST(ClassTest, FindsClassesBySimpleAndFullName) {
    Logged log;
    EXPECT_EQ(ClassInfo::Find("forest::Stone"), &ClassOf<forest::Stone>());
    // Namespaces can be separated by a dot as well as by two colons.
    EXPECT_EQ(ClassInfo::Find("river.Stone"), &ClassOf<river::Stone>());
    EXPECT_EQ(ClassInfo::Find("Unicorn"), nullptr);
    EXPECT_EQ(ClassInfo::Find("forest::Bear"), nullptr);
    EXPECT_TRUE(log.messages.empty());
    // A simple name that fits two classes gives null and is logged, while the unknown names above
    // give null silently.
    EXPECT_EQ(ClassInfo::Find("Stone"), nullptr);
    EXPECT_TRUE(log.Has("several classes called Stone"));
    EXPECT_TRUE(ClassOf<Bear>().IsA(ClassOf<Animal>()));
    EXPECT_FALSE(ClassOf<Animal>().IsA(ClassOf<Bear>()));
    Cub cub;
    // An object whose class has no description of its own counts as its nearest described base,
    // here Bear and not Animal.
    EXPECT_EQ(ClassInfo::Of(cub), &ClassOf<Bear>());
}

}  // namespace
