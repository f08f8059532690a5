#pragma once
// A walk through the game is the same each time, unless somebody asks for another: --gtest_random_seed=7, or
// --gtest_shuffle --gtest_repeat=80 for eighty of them.

#include <gtest/gtest.h>

inline std::uint64_t ChosenSeed() {
    const bool isAskedFor = GTEST_FLAG_GET(random_seed) != 0 || GTEST_FLAG_GET(shuffle);
    return isAskedFor ? std::uint64_t(testing::UnitTest::GetInstance()->random_seed()) : 0;
}
