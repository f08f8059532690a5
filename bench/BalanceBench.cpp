// How much damage each weapon does in a turn of the computer, on both sides of the stage. None is to be the
// only one worth having, and none a punishment.
//
// `benchmarks --balance 300` plays so many turns with each and prints all of them, the weakest first.

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <iostream>
#include <set>
#include <thread>

#include "Figure.h"
#include "Processes.h"
#include "engine/core/Json.h"
#include "engine/host/Host.h"
#include "game/WeaponType.h"
#include "game/characters/Character.h"
#include "game/match/Level.h"
#include "game/match/LevelsManager.h"
#include "game/match/ObjectsSpawner.h"
#include "meta/TutorialManager.h"

namespace {

constexpr int THROWS_OF_A_MATCH = 12, QUICK_TURNS = 150;
constexpr double STEP = 1.0 / 60, LONGEST_THROW = 40;
constexpr float HEALTH = 100, PLENTY = 100'000;  // nobody falls: each turn is a throw at somebody unhurt

struct Tally {
    std::string weapon;
    int turns = 0, hits = 0;
    double sum = 0, squares = 0, most = 0;

    static Tally Read(const Json& json) {
        return {json.at("weapon"), json.at("turns"),   json.at("hits"),
                json.at("sum"),    json.at("squares"), json.at("most")};
    }
    Json Write() const {
        return {{"weapon", weapon}, {"turns", turns},     {"hits", hits},
                {"sum", sum},       {"squares", squares}, {"most", most}};
    }
    double Mean() const { return sum / turns; }
    double Noise() const { return (squares / turns - Mean() * Mean()) / turns; }  // of the mean, squared
};

std::vector<WeaponType> AllWeapons() {
    std::set<WeaponType> weapons;
    for (const Ref<Character>& one : Cast())
        weapons.insert(one->AvailableWeapons().begin(), one->AvailableWeapons().end());
    return {weapons.begin(), weapons.end()};
}

// Two fighters of the same build throw the same thing at each other.
class Duels {
public:
    Duels() {
        Host::AddObserver([this](const std::string& event, const Json&) {
            if (event == "OnTurnStart") hasBegun = true;
        });
    }
    Tally Play(WeaponType weapon, int turns) {
        tally = {.weapon = ToText(weapon)};
        while (tally.turns < turns) PlayMatch(weapon);
        return tally;
    }

private:
    void PlayMatch(WeaponType weapon) {
        Ref<LevelsManager> levels = LevelsManager::Instance();
        const Ref<Character> first = levels->ObjectsSpawner()->GetCharacter(CharacterNameType::RobinHood),
                             second = levels->ObjectsSpawner()->GetCharacter(CharacterNameType::Magician);
        for (const Ref<Character>& one : {first, second}) one->SetAvailableWeapons({weapon});
        BeginMatch(first, second);

        hasBegun = false;
        double seconds = 0;
        for (int turn = -1; turn < THROWS_OF_A_MATCH && seconds < LONGEST_THROW; seconds += STEP) {
            Host::NextFrame();
            Ref<Level> match = levels->CurrentLevel();
            if (!match || !std::exchange(hasBegun, false)) continue;
            if (++turn > 0) Count(*match);
            seconds = 0;
            for (const auto* team : {&match->teams.ActiveCharacters(), &match->teams.InactiveCharacters()})
                for (const Ref<Character>& one : *team) {
                    one->SetMaxHealth(PLENTY);
                    one->ForceHealth(PLENTY);
                }
        }
    }
    // Who has just thrown waits now.
    void Count(const Level& match) {
        double damage = 0;
        for (const Ref<Character>& one : match.teams.ActiveCharacters()) damage += PLENTY - one->Health();
        ++tally.turns;
        tally.hits += damage > 0;
        tally.sum += damage;
        tally.squares += damage * damage;
        tally.most = std::max(tally.most, damage);
    }

    Tally tally;
    bool hasBegun = false;
};

// All weapons at once, as many as there are processors.
std::vector<Tally> PlayAll(int turns) {
    std::vector<Tally> all;
    ReadFromProcesses(Format("--balance {}", turns), int(std::max(1u, std::thread::hardware_concurrency())),
                      [&](const std::string& line) { all.push_back(Tally::Read(ParseJson(line))); });
    std::sort(all.begin(), all.end(), [](const Tally& a, const Tally& b) { return a.Mean() < b.Mean(); });
    return all;
}

// Few turns scatter: what chance alone explains is taken off before the strongest is held against the
// weakest.
double Spread(const std::vector<Tally>& all) {
    double mean = 0, variance = 0, noise = 0;
    for (const Tally& one : all) mean += one.Mean() / double(all.size());
    for (const Tally& one : all) {
        variance += std::pow(one.Mean() - mean, 2) / double(all.size());
        noise += one.Noise() / double(all.size());
    }
    const double real = std::sqrt(std::max(0.0, 1 - noise / variance));
    return (mean + (all.back().Mean() - mean) * real) / (mean + (all.front().Mean() - mean) * real);
}

const std::vector<Tally>& AllThrown() {
    static const std::vector<Tally> played = PlayAll(QUICK_TURNS);
    return played;
}

void StrongestOverWeakest(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(AllThrown());
    Figure(state, Spread(AllThrown()), 1.6);
}
BENCHMARK(StrongestOverWeakest)->Name("weapons_strongest_over_weakest")->Iterations(1);

void HealthOfTheWorstThrow(benchmark::State& state) {
    double most = 0;
    for (auto _ : state)
        for (const Tally& one : AllThrown()) most = std::max(most, one.most);
    Figure(state, most / HEALTH, 2 / 3.0);
}
BENCHMARK(HealthOfTheWorstThrow)->Name("weapons_share_of_health_in_one_throw")->Iterations(1);

}  // namespace

int PlayBalance(int turns, int first, int step) {
    if (step == 0) {
        const std::vector<Tally> all = PlayAll(turns);
        std::printf("%-20s %6s %6s %6s\n", "", "a turn", "hits", "most");
        for (const Tally& one : all)
            std::printf("%-20s %6.1f %5.0f%% %6.0f\n", one.weapon.c_str(), one.Mean(),
                        100.0 * one.hits / one.turns, one.most);
        std::printf("strongest over weakest: %.2f\n", Spread(all));
        return 0;
    }
    BeginGame();
    TutorialManager::Instance()->TurnOffTutorials();
    Duels duels;
    const std::vector<WeaponType> weapons = AllWeapons();
    for (std::size_t i = std::size_t(first); i < weapons.size(); i += std::size_t(step))
        std::cout << WriteJson(duels.Play(weapons[i], turns).Write()) << std::endl;
    Host::End();
    return 0;
}
