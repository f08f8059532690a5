// A simulated player plays a few duels; in bench/, a thousand.

#include <gtest/gtest.h>

#include "Life.h"
#include "engine/ChosenSeed.h"
#include "engine/TemporaryFolder.h"

TEST(Life, HasNothingToComplainOf) {
    const TemporaryFolder folder;
    Life somebody(folder / "profile", 3 + ChosenSeed());
    somebody.Play(6);
    for (const std::string& complaint : somebody.complaints) ADD_FAILURE() << complaint;
    EXPECT_GE(somebody.duels, 6);
}
