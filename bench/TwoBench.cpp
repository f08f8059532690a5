// Two equally good players at one device, with the same character: the one who begins should win only a
// little more often.
//
// `benchmarks --two-players 5` plays 5 duels with each character.

#include <cmath>
#include <cstdio>
#include <iostream>
#include <thread>

#include "Benchmarks.h"
#include "Processes.h"
#include "SimulatedThrower.h"
#include "engine/core/Clock.h"
#include "engine/core/Json.h"
#include "engine/host/Host.h"
#include "game/characters/Character.h"
#include "game/match/LevelsManager.h"

namespace {

// In game time and for one duel; the wait for its level to appear counts too.
constexpr double LONGEST = 900;  // seconds

// Sums over the finished duels of all workers; averages come from dividing by `duels` at the end.
struct TwoPlayerResults {
    int duels = 0, firstMoverWins = 0, throws = 0, endless = 0;  // endless ones aren't in `duels`
    double seconds = 0;
};

// Plays one worker's share and prints one line of JSON a duel, which PlayAll adds up.
void PlayInWorker(int times, int first, int step) {
    BeginWorkerGame(first);
    SimulatedThrower left, right;
    Ref<LevelsManager> levels = LevelsManager::Instance();
    int number = 0;
    for (int i = 0; i < times; ++i)
        for (const Ref<Character>& one : Cast()) {
            // Every worker counts through the same list and keeps each step-th entry: with first 1
            // and step 4 it plays numbers 1, 5 and 9. So no duel is played twice, as long as
            // Cast() has the same order in each process.
            if (number++ % step != first) continue;
            // `number` is already one further here, so duel 5 takes skill 6 modulo the number of
            // skills. Both sides get the same one, which leaves the turn order as the difference
            // to measure.
            const PlayerSkill& skill = PLAYER_SKILLS[std::size_t(number) % std::size(PLAYER_SKILLS)];
            levels->FirstSelectedCount = levels->SecondSelectedCount = 3;
            BeginMatch(one, one, GameType::VSHuman);
            left.BeginDuel(skill, 1);
            right.BeginDuel(skill, 2);
            const double start = Clock::GameTime();
            Ref<Level> match;
            do {
                Host::NextFrame();
                match = levels->CurrentLevel();
                // `continue` in a do-while goes on to the condition, so the time limit also ends a
                // wait for a level that never comes.
                if (!match || match->IsLevelFinished) continue;
                left.Update(*match);
                right.Update(*match);
            } while ((!match || !match->IsLevelFinished) && Clock::GameTime() < start + LONGEST);
            if (!match || !match->IsLevelFinished) {
                std::cout << WriteJson(Json{{"isEndless", true}}) << std::endl;
                continue;
            }
            std::cout << WriteJson(Json{{"won", int(match->IsFirstTeamWin)},
                                        {"throws", match->FirstTeamShotsCount + match->SecondTeamShotsCount},
                                        {"seconds", Clock::GameTime() - start}})
                      << std::endl;
        }
    Host::End();
}

TwoPlayerResults PlayAll(int times) {
    TwoPlayerResults all;
    // hardware_concurrency may return 0 when it can't tell, hence at least one process.
    ReadFromProcesses(Format("--two-players {}", times),
                      int(std::max(1u, std::thread::hardware_concurrency())), [&](const std::string& line) {
                          const Json seen = ParseJson(line);
                          // Must come first: such a line has neither "won" nor "throws" to read.
                          if (seen.contains("isEndless")) return void(++all.endless);
                          ++all.duels;
                          all.firstMoverWins += int(seen.at("won"));
                          all.throws += int(seen.at("throws"));
                          all.seconds += double(seen.at("seconds"));
                      });
    return all;
}

// Both benchmarks share this one run; whichever asks first waits for it.
const TwoPlayerResults& Duels() {
    static const TwoPlayerResults seen = PlayAll(3);  // by chance, the percentage of wins varies by 3
    return seen;
}

void FirstMoverAdvantage(benchmark::State& state) {
    // Counts in both directions: 56 wins in 100 duels and 44 in 100 both give 6.
    for (auto _ : state)
        ReportAtMost(state, std::abs(100.0 * Duels().firstMoverWins / Duels().duels - 50), 10);
}
BENCHMARK(FirstMoverAdvantage)->Name("two_players_first_mover_win_percent_distance_from_50")->Iterations(1);

void Endless(benchmark::State& state) {
    for (auto _ : state) ReportAtMost(state, Duels().endless, 0);
}
BENCHMARK(Endless)->Name("two_players_endless_duels")->Iterations(1);

}  // namespace

// A positive step marks a worker; otherwise this process starts the workers through PlayAll and
// prints their sums.
int PlayTwo(int times, int first, int step) {
    if (step > 0) {
        PlayInWorker(times, first, step);
        return 0;
    }
    const TwoPlayerResults seen = PlayAll(times);
    std::printf("%d duels: the side that begins wins %.0f%%; %.1f throws, %.0f s; %d more have no end\n",
                seen.duels, 100.0 * seen.firstMoverWins / seen.duels, double(seen.throws) / seen.duels,
                seen.seconds / seen.duels, seen.endless);
    return 0;
}
