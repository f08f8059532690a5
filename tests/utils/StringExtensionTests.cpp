/*
 * Checks the text helpers with plain inputs and expected results, including the fallback values
 * for texts that aren't numbers.
 */
#include "utils/StringExtension.h"

#include <gtest/gtest.h>

TEST(StringExtension, ShortensNumbersInTexts) {
    // Digits are cut off, not rounded, so 1999 gives 1.9k, and a decimal of 0 is dropped, so 1050
    // gives 1k. From 100 units on there is no decimal, and millions are the largest unit:
    // 1234567890 gives 1234M.
    const std::pair<const char*, const char*> cases[] = {
        {"", ""},
        {"no digits", "no digits"},
        {"999", "999"},
        {"1000", "1k"},
        {"1050", "1k"},
        {"1234", "1.2k"},
        {"1999", "1.9k"},
        {"10500", "10.5k"},
        {"123456", "123k"},
        {"1234567", "1.2M"},
        {"12345678", "12.3M"},
        {"123456789", "123M"},
        {"1234567890", "1234M"},
        {"-1500", "-1.5k"},
        {"1234 of 1500000!", "1.2k of 1.5M!"},
    };
    for (const auto& [text, shortened] : cases)
        EXPECT_EQ(StringExtension::GetShortNumberForm(text), shortened) << text;
}

TEST(StringExtension, SpellsAndReads) {
    using namespace StringExtension;
    EXPECT_EQ(PascalToSnakeCase("MatchStart"), "match_start");
    EXPECT_EQ(PascalToSnakeCase("ABC"), "a_b_c");
    EXPECT_EQ(PascalToSnakeCase("level1Start"), "level1_start");
    // The tab and the carriage return go, but the line break and both bytes of the UTF-8 letter
    // stay.
    EXPECT_EQ(RemoveCharsControl("a\tb\r\nc\xc3\xa9"), "ab\nc\xc3\xa9");
    EXPECT_EQ(ReplaceLastOccurrence("a.b.c", ".", "-"), "a.b-c");
    EXPECT_EQ(ReplaceLastOccurrence("abc", "x", "-"), "abc");
    EXPECT_EQ(ParseInt(" +12 "), 12);
    EXPECT_EQ(ParseInt("12x", 5), 5);
    // Too large for an int, so the fallback is returned rather than a wrapped or clamped number.
    EXPECT_EQ(ParseInt("3000000000", 5), 5);
    EXPECT_EQ(ParseUShort("-1", 5), 5);
    EXPECT_EQ(ParseFloat("1.5"), 1.5f);
    EXPECT_EQ(ParseFloat("1,5", 2), 2);
    const auto isB = [](char letter) { return letter == 'b'; };
    EXPECT_EQ(IndexOf("abab", isB), 1);
    EXPECT_EQ(LastIndexOf("abab", isB), 3);
    EXPECT_EQ(LastIndexOf("aa", isB), -1);
}
