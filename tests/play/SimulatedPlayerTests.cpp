// A simulated player plays a few duels. For longer runs, see bench/SimulatedPlayerBench.cpp.

#include <gtest/gtest.h>

#include "SimulatedPlayer.h"
#include "engine/ChosenSeed.h"
#include "engine/TemporaryFolder.h"

TEST(SimulatedPlayer, HasNothingToComplainOf) {
    const TemporaryFolder folder;
    SimulatedPlayer simulatedPlayer(folder / "profile", 3 + ChosenSeed());
    simulatedPlayer.Play(6);
    for (const std::string& complaint : simulatedPlayer.complaints) ADD_FAILURE() << complaint;
    EXPECT_GE(simulatedPlayer.duels, 6);
}
