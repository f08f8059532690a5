// `benchmarks --life 1000 7` plays 1000 duels of the campaign the way people do, with the seed 7, and prints
// what went wrong.

#include <cstdio>

#include "../tests/engine/TemporaryFolder.h"
#include "Figure.h"
#include "Life.h"

// Lets one simulated player go through the campaign in blocks of 20 duels and prints, after each
// block, the complaints not told before and a line of totals. The number is rounded up to whole
// blocks, so 30 asks for 40 duels.
int PlayLife(int duels, int seed) {
    const TemporaryFolder folder;
    Life somebody(folder / "profile", std::uint64_t(seed));
    std::size_t told = 0;
    // Play can stop short when he can't go on: with 15 duels after the first block, 15 >= 20 fails
    // and no further block starts.
    for (int done = 0; done < duels && somebody.duels >= done; done += 20) {
        somebody.Play(20);
        for (; told < somebody.complaints.size(); ++told)
            std::printf("! %s\n", somebody.complaints[told].c_str());
        std::printf(
            "%d duels, %d of the campaign won, %.1f h, at stage %d after %d laps, closed %d and killed %d "
            "times, longest wait %.1f s\n",
            somebody.duels, somebody.won, somebody.seconds / 3600, somebody.here.stage, somebody.laps,
            somebody.closed, somebody.killed, somebody.longestWait);
        std::fflush(stdout);
    }
    for (const auto& [kind, matches] : somebody.played) std::printf("%s: %d\n", kind.c_str(), matches);
    for (const auto& [world, stages] : somebody.begun)
        std::printf("world %d: %d stages begun\n", world, stages);
    return somebody.complaints.empty() ? 0 : 1;
}
