/*
 * Checks the total order of ExtendedVersion, in which numbers decide first and the written text
 * breaks ties, and which inputs its constructors refuse.
 */
#include "utils/ExtendedVersion.h"

#include <gtest/gtest.h>

TEST(ExtendedVersion, OrdersByNumbersThenByTheirTexts) {
    // Missing parts count as 0, so the first three are equal in number and follow their text,
    // where "." sorts before "0".
    const char* ordered[] = {"1.0", "1.0.0", "1.00", "1.02", "1.2", "1.2.0", "1.9.9", "1.10", "2"};
    for (std::size_t i = 0; i + 1 < std::size(ordered); ++i) {
        const ExtendedVersion a(ordered[i]), b(ordered[i + 1]);
        EXPECT_TRUE(a < b && b > a && a != b) << ordered[i] << " " << ordered[i + 1];
        EXPECT_EQ(a, ExtendedVersion(ordered[i]));
    }
    EXPECT_EQ(ExtendedVersion({3, 0, 7}).ToString(), "3.0.7");
    // Clone is built from the numbers, so the plus sign is lost.
    EXPECT_EQ(ExtendedVersion("1.+1").Clone(), ExtendedVersion("1.1"));
    EXPECT_NE(ExtendedVersion("1.+1"), ExtendedVersion("1.1"));
}

TEST(ExtendedVersion, RefusesWhatIsNoVersion) {
    for (const char* text : {"", " ", "1..2", "1.a", "1.99999999999", "1.+-1", "."})
        EXPECT_THROW(ExtendedVersion{text}, std::invalid_argument) << text;
    // This parses as a number, but a negative one, hence the other exception.
    EXPECT_THROW(ExtendedVersion{"1.-1"}, std::out_of_range);
    EXPECT_THROW(ExtendedVersion(std::vector<int>{}), std::invalid_argument);
    EXPECT_THROW(ExtendedVersion({1, -1}), std::out_of_range);
}
