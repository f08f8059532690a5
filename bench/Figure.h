#pragma once
// A benchmark that has an aim: `./measure` says whether it is reached.

#include <benchmark/benchmark.h>

#include <chrono>
#include <vector>

#include "engine/core/Ref.h"
#include "game/characters/CharacterNameType.h"
#include "game/match/GameType.h"

class Character;

// The value may be at most the aim.
inline void Figure(benchmark::State& state, double value, double aim) {
    state.counters["value"] = value;
    state.counters["aim"] = aim;
}

inline void FigureAtLeast(benchmark::State& state, double value, double aim) {
    Figure(state, value, aim);
    state.counters["atLeast"] = 1;
}

template <class F>
double MillisecondsOf(F&& work) {
    auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

// The game itself, without a window, until its first match has begun. Host::End ends it.
void BeginGame();
// The same without tutorials, in the process of that number: chance is another one in each.
void BeginShare(int number);
// A window in memory, without a graphics card, in which Device::DrawFrame shows the game.
void OpenWindow();
void CloseWindow();
// In place of the running match, one outside the campaign.
void BeginMatch(const Ref<Character>& first, const Ref<Character>& second,
                GameType type = GameType::ComputerVsComputer);
// A stage of the campaign, from its first duel on. None: with the one whom it offers for nothing.
void BeginStage(int world, int stage, CharacterNameType who = CharacterNameType::None);
// The game waits for an answer.
void DeclineOffers();
// Everybody who can fight.
std::vector<Ref<Character>> Cast();

// Plays many duels in a process of its own (`benchmarks --play`) and prints what it saw, as JSON.
int PlayDuels();

// Throws each weapon so many times, and prints what it does: of `step` processes, the one number `first`.
// With 0 for `step` it starts them itself.
int PlayBalance(int turns, int first, int step);

// Duels of two people who are equal, with each fighter so many times: prints how many each side won. As
// above.
int PlayTwo(int times, int first, int step);

// Plays each stage of the campaign so many times with people of different skill, and prints how many they
// win; with a world only its stages. The rest as above.
int PlayCampaign(int times, int onlyWorld, int first, int step);

// Plays the campaign's stages with somebody who never aims, and prints which he wins. The rest as above.
int PlayWithoutAim(int first, int step);

// Plays so many duels of the campaign as people do, with that seed, and tells what was wrong. 0 when nothing
// was.
int PlayLife(int duels, int seed);

// Plays the campaign through once and prints what it was like; told, also world by world.
int PlayEvening(int number, bool isTold);
