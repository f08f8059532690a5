// `benchmarks --simulate-player 1000 7` plays 1000 duels of the campaign the way people do, with the seed 7,
// and prints what went wrong.

#include <cstdio>

#include "../tests/engine/TemporaryFolder.h"
#include "Benchmarks.h"
#include "SimulatedPlayer.h"

// Runs the simulated player in rounds of 20 duels, with its profile in a temporary folder. After
// each round it prints the new complaints and a line of progress, and at the end the totals by
// game mode and by world. The result is 1 if there was a complaint, otherwise 0.
int SimulatePlayer(int duels, int seed) {
    const TemporaryFolder folder;
    SimulatedPlayer simulatedPlayer(folder / "profile", std::uint64_t(seed));
    std::size_t printed = 0;
    // Rounds are whole: 50 wanted duels mean three rounds. A player who is stuck at 35 duels fails
    // the check after the second round, as 35 < 40.
    for (int done = 0; done < duels && simulatedPlayer.duels >= done; done += 20) {
        simulatedPlayer.Play(20);
        // printed lives on between rounds, so a complaint isn't printed twice.
        for (; printed < simulatedPlayer.complaints.size(); ++printed)
            std::printf("! %s\n", simulatedPlayer.complaints[printed].c_str());
        std::printf(
            "%d duels, %d of the campaign won, %.1f h, at stage %d after %d laps, closed %d and killed %d "
            "times, longest wait %.1f s\n",
            simulatedPlayer.duels, simulatedPlayer.won, simulatedPlayer.seconds / 3600,
            simulatedPlayer.currentDuel.stage, simulatedPlayer.laps, simulatedPlayer.closed,
            simulatedPlayer.killed, simulatedPlayer.longestWait);
        std::fflush(stdout);
    }
    for (const auto& [kind, matches] : simulatedPlayer.matchesPlayed)
        std::printf("%s: %d\n", kind.c_str(), matches);
    for (const auto& [world, stages] : simulatedPlayer.stagesBegun)
        std::printf("world %d: %d stages begun\n", world, stages);
    return simulatedPlayer.complaints.empty() ? 0 : 1;
}
