/*
 * Fixes the exact text that numbers, formats, enums and JSON turn into, and what comes back when
 * such text is read. Input that can't be read doesn't throw in these cases: parsing a number or an
 * enum gives the caller's fallback, and parsing JSON gives null along with a message. The enums
 * declared first have gaps, negative and combined values, to show that names follow the values the
 * compiler assigns.
 */
#include "engine/core/Text.h"

#include <gtest/gtest.h>

#include "engine/core/Enum.h"
#include "engine/core/Json.h"

// Plum follows Pear as 6, so Last is 9; the trailing comma must be accepted too.
ENUM(TextTestFruit, Apple, Pear = 5, Plum, Cherry = -2, Last = Plum + 3, )
FLAGS(TextTestHit, None = 0, Explode = 1, Collision = 1 << 1, Fire = 0x4, Loud = Explode | Fire, Any = 7)
FLAGS(TextTestSide, Left = 1, Right = 2)

namespace {

TEST(TextTest, WritesTheShortestNumberThatReadsBack) {
    EXPECT_EQ(ToText(0.1f), "0.1");
    EXPECT_EQ(ToText(100000.0f), "100000");
    EXPECT_EQ(ToText(16777216.0f), "16777216");
    EXPECT_EQ(ToText(1.0 / 3), "0.3333333333333333");
    // The sign of a negative zero is dropped.
    EXPECT_EQ(ToText(-0.0f), "0");
    EXPECT_EQ(ToText(-12.5), "-12.5");
    EXPECT_EQ(ToText(1e20), "1e+20");
    EXPECT_EQ(ToText(std::numeric_limits<long long>::min()), "-9223372036854775808");
}

TEST(TextTest, FormatsInOrderOrByNumber) {
    EXPECT_EQ(Format("{} hits {} for {}", "Bo", 'a' == 'a', 2.5f), "Bo hits true for 2.5");
    EXPECT_EQ(Format("{1} of {0}", 10, 3), "3 of 10");
    // Doubled braces give one brace, and a single one without a partner stays.
    EXPECT_EQ(Format("{{{}}} {", 1), "{1} {");
    EXPECT_EQ(Format("{} and {} and {7}", 1), "1 and {} and {7}");
    // An inserted text isn't searched for placeholders again.
    EXPECT_EQ(Format("{-1} {x} {0}", "{0}"), "{-1} {x} {0}");
}

TEST(TextTest, SplitsAndTrims) {
    EXPECT_EQ(Split("a,,b,", ','), (std::vector<std::string>{"a", "", "b", ""}));
    EXPECT_EQ(Split(",a,,b,", ',', false), (std::vector<std::string>{"a", "b"}));
    // Empty text has one empty part, not none.
    EXPECT_EQ(Split("", ',').size(), 1u);
    EXPECT_EQ(Trim(" \r\n a b\t"), "a b");
    EXPECT_EQ(Trim(" \n"), "");
    EXPECT_TRUE(EqualsIgnoringCase("Äb", "ÄB"));
}

TEST(TextTest, ReadsWholeNumbersOrFallsBack) {
    EXPECT_EQ(ParseNumber(" -1.5e2 "), -150);
    EXPECT_EQ(ParseNumber("+7"), 7);
    for (const char* bad : {"", "1,5", "1.5x", "nan", "+-3", "0x10"})
        EXPECT_EQ(ParseNumber(bad, 9), 9) << bad;
    EXPECT_EQ(ParseInteger("-42"), -42);
    // A number too big for the type gives the fallback, not the nearest limit.
    for (const char* bad : {"4.2", "99999999999999999999", "x"}) EXPECT_EQ(ParseInteger(bad, 9), 9) << bad;
}

TEST(EnumTest, ValuesAreThoseOfTheCompiler) {
    // The order is that of the declaration, so Cherry keeps fourth place despite its -2.
    EXPECT_EQ(AllOf<TextTestFruit>(),
              (std::vector{TextTestFruit::Apple, TextTestFruit::Pear, TextTestFruit::Plum,
                           TextTestFruit::Cherry, TextTestFruit::Last}));
    EXPECT_EQ(AllOf<TextTestHit>(),
              (std::vector{TextTestHit::None, TextTestHit::Explode, TextTestHit::Collision, TextTestHit::Fire,
                           TextTestHit::Loud, TextTestHit::Any}));
}

TEST(EnumTest, NamesReadBack) {
    EXPECT_EQ(ToText(TextTestFruit::Plum), "Plum");
    EXPECT_EQ(ToText(TextTestFruit(99)), "99");
    EXPECT_EQ(ToText(TextTestHit::Explode | TextTestHit::Collision), "Explode, Collision");
    EXPECT_EQ(ToText(TextTestHit::Any), "Any");
    // 9 has a bit that no name covers, so the whole value is written as a number, without Explode.
    EXPECT_EQ(ToText(TextTestHit(9)), "9");
    EXPECT_EQ(ToText(TextTestSide{}), "0");
    EXPECT_EQ(ParseEnum<TextTestFruit>("Cherry"), TextTestFruit::Cherry);
    EXPECT_EQ(ParseEnum<TextTestFruit>("6"), TextTestFruit::Plum);
    EXPECT_EQ(ParseEnum("cherry", TextTestFruit::Pear), TextTestFruit::Pear);
    EXPECT_EQ(ParseEnum<TextTestHit>("Explode, Collision"), TextTestHit(3));
    // One unknown name rejects the whole list.
    EXPECT_EQ(ParseEnum("Explode, Rain", TextTestHit::Fire), TextTestHit::Fire);
}

TEST(JsonTest, SaysWhereATextIsWrong) {
    std::string error;
    EXPECT_TRUE(ParseJson("{\n  \"a\": 1,\n  \"b\" 2}", &error).is_null());
    // Column 7 is the 2, found where a colon is due.
    EXPECT_EQ(error.find("parse error at line 3, column 7"), 0u) << error;
    EXPECT_EQ(ParseJson("// why\n[1, /* two */ 2]", &error).size(), 2u);
    EXPECT_EQ(error, "");
}

TEST(JsonTest, LimitsNesting) {
    auto nested = [](std::size_t depth) { return std::string(depth, '[') + std::string(depth, ']'); };
    std::string error;
    EXPECT_TRUE(ParseJson(nested(200), &error).is_array());
    // Without a limit, recursion this deep could exhaust the stack.
    EXPECT_TRUE(ParseJson(nested(100'000), &error).is_null());
    EXPECT_EQ(error, "lists and objects are nested more than 256 deep");
    EXPECT_TRUE(ParseJson(std::string(100'000, '['), &error).is_null());
}

TEST(JsonTest, KeepsOrderAndWritesWhatItRead) {
    // z must stay ahead of a, and 1.0 must keep its fraction.
    std::string text = R"({"z":1,"a":[1.0,0.1,1e+20,true,null],"m":{"x":"é\n"}})";
    EXPECT_EQ(WriteJson(ParseJson(text)), text);
    EXPECT_EQ(WriteJson("\xff"), "\"\xEF\xBF\xBD\"");  // invalid UTF-8 is replaced, and isn't an error
}

}  // namespace
