// Two equally good players at one device, with the same character: the one who begins should win only a
// little more often.
//
// `benchmarks --two 5` plays 5 duels with each character.

#include <cmath>
#include <cstdio>
#include <iostream>
#include <thread>

#include "Figure.h"
#include "Processes.h"
#include "Thrower.h"
#include "engine/core/Clock.h"
#include "engine/core/Json.h"
#include "engine/host/Host.h"
#include "game/characters/Character.h"
#include "game/match/LevelsManager.h"

namespace {

constexpr double LONGEST = 900;  // seconds

struct Seen {
    int duels = 0, begunAndWon = 0, throws = 0, endless = 0;  // endless ones aren't in `duels`
    double seconds = 0;
};

void PlayShare(int times, int first, int step) {
    BeginShare(first);
    Thrower left, right;
    Ref<LevelsManager> levels = LevelsManager::Instance();
    int number = 0;
    for (int i = 0; i < times; ++i)
        for (const Ref<Character>& one : Cast()) {
            if (number++ % step != first) continue;
            const Person& who = PEOPLE[std::size_t(number) % std::size(PEOPLE)];
            levels->FirstSelectedCount = levels->SecondSelectedCount = 3;
            BeginMatch(one, one, GameType::VSHuman);
            left.BeginDuel(who, 1);
            right.BeginDuel(who, 2);
            const double start = Clock::GameTime();
            Ref<Level> match;
            do {
                Host::NextFrame();
                match = levels->CurrentLevel();
                if (!match || match->IsLevelFinished) continue;
                left.Act(*match);
                right.Act(*match);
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

Seen PlayAll(int times) {
    Seen all;
    ReadFromProcesses(Format("--two {}", times), int(std::max(1u, std::thread::hardware_concurrency())),
                      [&](const std::string& line) {
                          const Json seen = ParseJson(line);
                          if (seen.contains("isEndless")) return void(++all.endless);
                          ++all.duels;
                          all.begunAndWon += int(seen.at("won"));
                          all.throws += int(seen.at("throws"));
                          all.seconds += double(seen.at("seconds"));
                      });
    return all;
}

const Seen& Duels() {
    static const Seen seen = PlayAll(3);  // by chance, the percentage of wins varies by 3
    return seen;
}

void WhoeverBegins(benchmark::State& state) {
    for (auto _ : state) Figure(state, std::abs(100.0 * Duels().begunAndWon / Duels().duels - 50), 10);
}
BENCHMARK(WhoeverBegins)->Name("two_percent_won_by_whoever_begins_from_50")->Iterations(1);

void Endless(benchmark::State& state) {
    for (auto _ : state) Figure(state, Duels().endless, 0);
}
BENCHMARK(Endless)->Name("two_duels_without_an_end")->Iterations(1);

}  // namespace

int PlayTwo(int times, int first, int step) {
    if (step > 0) {
        PlayShare(times, first, step);
        return 0;
    }
    const Seen seen = PlayAll(times);
    std::printf("%d duels: whoever begins wins %.0f%%; %.1f throws, %.0f s; %d more have no end\n",
                seen.duels, 100.0 * seen.begunAndWon / seen.duels, double(seen.throws) / seen.duels,
                seen.seconds / seen.duels, seen.endless);
    return 0;
}
