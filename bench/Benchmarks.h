#pragma once
// Benchmarks with a target value: `./measure` prints whether they reach it.

#include <benchmark/benchmark.h>

#include <chrono>
#include <vector>

#include "engine/core/Ref.h"
#include "game/characters/CharacterNameType.h"
#include "game/match/GameType.h"

class Character;

// The value may be at most the target.
inline void ReportAtMost(benchmark::State& state, double value, double target) {
    state.counters["value"] = value;
    state.counters["target"] = target;
}

inline void ReportAtLeast(benchmark::State& state, double value, double target) {
    ReportAtMost(state, value, target);
    state.counters["atLeast"] = 1;
}

template <class F>
double MillisecondsOf(F&& work) {
    auto start = std::chrono::steady_clock::now();
    work();
    return std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count();
}

// Starts the game without a window and plays until the first match has begun. Host::End ends it.
void BeginGame();
// Like BeginGame, but without tutorials, for one of several worker processes. `number` chooses the random
// seed.
void BeginWorkerGame(int number);
// Opens an offscreen window without a graphics card. Device::DrawFrame draws the game into it.
void OpenWindow();
void CloseWindow();
// Replaces the running match by one outside the campaign.
void BeginMatch(const Ref<Character>& first, const Ref<Character>& second,
                GameType type = GameType::ComputerVsComputer);
// Starts a stage of the campaign with its first duel. With `who` None, the player takes the character that
// the stage offers for free.
void BeginStage(int world, int stage, CharacterNameType who = CharacterNameType::None);
// Closes the open popup, if there is one: the game waits until it is answered.
void ClosePopup();
// All characters that can fight.
std::vector<Ref<Character>> Cast();

// Plays many duels and prints the results as JSON. `benchmarks --play` calls it, in a process of its own.
int PlayDuels();

// Makes this many throws with each weapon and prints the results. With `step` 0, it starts worker processes
// that share the work. In a worker, `step` is the number of workers, and `first` its own index.
int PlayBalance(int throws, int first, int step);

// Plays duels between two equally good players, this many with each character, and prints how often the side
// that begins wins. `first` and `step`: see PlayBalance.
int PlayTwo(int times, int first, int step);

// Plays each stage of the campaign this many times with players of different skill, and prints how many they
// win. onlyWorld 0: all worlds. `first` and `step`: see PlayBalance.
int PlayCampaign(int times, int onlyWorld, int first, int step);

// Plays the campaign's stages with players who never aim, and prints which they win. `first` and `step`: see
// PlayBalance, but `step` mustn't be 0.
int PlayWithoutAim(int first, int step);

// Plays this many duels of the campaign the way people do (see SimulatedPlayer.h), and prints what went
// wrong. Returns 0 if nothing did.
int SimulatePlayer(int duels, int seed);

// Plays the whole campaign once and prints the results as JSON; with isVerbose, also world by world as text.
// `number` chooses the simulated player's skill and the random seed.
int RunPlaythrough(int number, bool isVerbose);
