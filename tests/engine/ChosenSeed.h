#pragma once
// The seed for tests that walk through the game at random. By default it is always the same; the command line
// can choose others: --gtest_random_seed=7, or --gtest_shuffle --gtest_repeat=80 for eighty different ones.

#include <gtest/gtest.h>

inline std::uint64_t ChosenSeed() {
    const bool isAskedFor = GTEST_FLAG_GET(random_seed) != 0 || GTEST_FLAG_GET(shuffle);
    return isAskedFor ? std::uint64_t(testing::UnitTest::GetInstance()->random_seed()) : 0;
}
