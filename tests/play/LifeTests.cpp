// Somebody plays a few duels as people do; bench/ lets him play a thousand.

#include <gtest/gtest.h>

#include "Life.h"
#include "engine/TemporaryFolder.h"

TEST(Life, HasNothingToComplainOf) {
    const TemporaryFolder folder;
    Life somebody(folder / "profile", std::uint64_t(3 + testing::UnitTest::GetInstance()->random_seed()));
    somebody.Play(6);
    for (const std::string& complaint : somebody.complaints) ADD_FAILURE() << complaint;
    EXPECT_GE(somebody.duels, 6);
}
