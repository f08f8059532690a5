/*
 * Tests lookup, removal and order, checking earlier entries again after each insertion so that
 * losses during growth show at once.
 */
#include "engine/core/Dictionary.h"

#include <gtest/gtest.h>

#include <string>

// Small dictionaries are searched entry by entry, larger ones have an index. Both must give the same results.
TEST(DictionaryTest, FindsRemainingEntriesInInsertionOrder) {
    Dictionary<int, int> squares;
    for (int i = 0; i < 200; ++i) {
        // Multiples of 64 share their low bits, which provokes collisions in an index that relies
        // on those.
        squares[i * 64] = i * i;
        for (int gone = 0; gone <= i; ++gone) ASSERT_EQ(squares.Get(gone * 64, -1), gone * gone) << i;
        ASSERT_FALSE(squares.Contains(i * 64 + 1));
    }
    for (int i = 0; i < 200; i += 2) EXPECT_TRUE(squares.Remove(i * 64));
    EXPECT_FALSE(squares.Remove(0));
    // The even steps were removed, so the keys left are 64, 192, 320 and so on.
    int expected = 1;
    for (const auto& [key, square] : squares) {
        EXPECT_EQ(key, expected * 64);
        EXPECT_EQ(squares.At(key), square);
        expected += 2;
    }
    squares.Clear();
    EXPECT_FALSE(squares.Contains(64));
}

TEST(DictionaryTest, AcceptsItsOwnValuesAsKeys) {
    Dictionary<std::string, std::string> next;
    std::string name = "the first of many who know each other";
    next[name] = name + "!";
    for (int i = 0; i < 100; ++i) {
        // Inserting may move the stored values, one of which is the key here.
        next[next.At(name)] = next.At(name) + "!";
        name += "!";
        ASSERT_TRUE(next.Contains(name)) << i;
    }
}
