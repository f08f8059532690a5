// What each weapon does in a throw of three against three: in the hands of people of different skill, and in
// the computer's. None is to be the only one worth having, and none a joke on its owner. A player's own hand
// counts: how well the computer does with a weapon is made up for by the health of each stage.
//
// `benchmarks --balance 300` plays so many throws with each and prints all of them, the weakest first.

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <filesystem>
#include <iostream>
#include <map>
#include <thread>

#include "Figure.h"
#include "Processes.h"
#include "Thrower.h"
#include "engine/core/Json.h"
#include "engine/host/Files.h"
#include "engine/host/Host.h"
#include "game/WeaponType.h"
#include "game/characters/Character.h"
#include "game/match/GameType.h"
#include "game/match/LevelsManager.h"
#include "game/match/ObjectsSpawner.h"

namespace {

constexpr int THROWS_OF_A_MATCH = 4;  // of a player: as many as a duel has
constexpr double STEP = 1.0 / 60, LONGEST_THROW = 40;
constexpr float HEALTH = 100, PLENTY = 100'000;  // nobody falls: each throw is at three who are unhurt

// What one side has thrown.
struct Strength {
    int count = 0, hits = 0;
    int lost = 0;  // fighters who were knocked out of the world, which costs all they have
    double sum = 0, squares = 0;

    void Add(const Strength& other) {
        count += other.count;
        hits += other.hits;
        lost += other.lost;
        sum += other.sum;
        squares += other.squares;
    }
    static Strength Read(const Json& json) { return {json[0], json[1], json[2], json[3], json[4]}; }
    Json Write() const { return {count, hits, lost, sum, squares}; }
    double Mean() const { return sum / std::max(1, count); }
    double Noise() const { return (squares / count - Mean() * Mean()) / count; }  // of the mean, squared
};
struct Tally {
    std::string weapon, owner;
    Strength people, computer;
};

// Whoever owns it throws it at three who throw the same back.
class Duels {
public:
    Duels() {
        Host::AddObserver([this](const std::string& event, const Json&) {
            if (event == "OnTurnStart") hasBegun = true;
        });
    }
    Tally Play(const Ref<Character>& owner, WeaponType weapon, int throws) {
        tally = {ToText(weapon), ToText(owner->CharacterNameType()), {}, {}};
        for (int i = 0; tally.people.count < throws; ++i)
            PlayMatch(owner, weapon, PEOPLE[std::size_t(i) % std::size(PEOPLE)]);
        return tally;
    }

private:
    void PlayMatch(const Ref<Character>& owner, WeaponType weapon, const Person& who) {
        Ref<LevelsManager> levels = LevelsManager::Instance();
        const Ref<Character> other = levels->ObjectsSpawner()->GetCharacter(
            owner->CharacterNameType() == CharacterNameType::Magician ? CharacterNameType::RobinHood
                                                                      : CharacterNameType::Magician);
        for (const Ref<Character>& one : {owner, other}) one->SetAvailableWeapons({weapon});
        levels->FirstSelectedCount = levels->SecondSelectedCount = 3;
        BeginMatch(owner, other, GameType::VSComputer);
        hand.BeginDuel(who, 1);

        hasBegun = false;
        double seconds = 0;
        for (int turn = -1; turn < 2 * THROWS_OF_A_MATCH && seconds < LONGEST_THROW; seconds += STEP) {
            Host::NextFrame();
            Ref<Level> match = levels->CurrentLevel();
            if (!match) continue;
            hand.Act(*match);
            if (!std::exchange(hasBegun, false)) continue;
            if (++turn > 0 && !Count(*match)) return;
            seconds = 0;
            for (int side : {1, 2})
                for (const Ref<Character>& one : match->teams.Team(side).characters) {
                    one->SetMaxHealth(PLENTY);
                    one->ForceHealth(PLENTY);
                }
        }
    }
    // Who has just thrown waits now. False when somebody is missing from then on.
    bool Count(const Level& match) {
        Strength one{.count = 1};
        for (const Ref<Character>& victim : match.teams.ActiveCharacters()) {
            const float damage = PLENTY - victim->Health();
            one.sum += std::min(damage, HEALTH);
            one.lost += damage >= PLENTY;
        }
        one.hits = one.sum > 0;
        one.squares = one.sum * one.sum;
        (match.teams.IsActiveFirstTeam() ? tally.computer : tally.people).Add(one);
        return one.lost == 0;
    }

    Tally tally;
    Thrower hand;
    bool hasBegun = false;
};

// All weapons at once, as many as there are processors.
std::vector<Tally> PlayAll(int throws) {
    std::vector<Tally> all;
    ReadFromProcesses(
        Format("--balance {}", throws), int(std::max(1u, std::thread::hardware_concurrency())),
        [&](const std::string& line) {
            const Json seen = ParseJson(line);
            all.push_back({seen.at("weapon"), seen.at("owner"), Strength::Read(seen.at("people")),
                           Strength::Read(seen.at("computer"))});
        });
    std::sort(all.begin(), all.end(),
              [](const Tally& a, const Tally& b) { return a.people.Mean() < b.people.Mean(); });
    return all;
}

const std::vector<Tally>& AllThrown() {
    constexpr int QUICK_THROWS = 80;
    static const std::vector<Tally> played = PlayAll(QUICK_THROWS);
    return played;
}

// A weapon's throw as a part of the median one. Few throws scatter: what chance alone explains is taken off
// before the outermost are judged.
double PartOfMedian(const std::vector<Tally>& all, const Tally& one) {
    const double median = all[all.size() / 2].people.Mean();
    double variance = 0, noise = 0;
    for (const Tally& each : all) {
        variance += std::pow(each.people.Mean() - median, 2);
        noise += each.people.Noise();
    }
    return 1 + (one.people.Mean() / median - 1) * std::sqrt(std::max(0.0, 1 - noise / variance));
}

void Weakest(benchmark::State& state) {
    for (auto _ : state) FigureAtLeast(state, PartOfMedian(AllThrown(), AllThrown().front()), 0.75);
}
BENCHMARK(Weakest)->Name("weapons_weakest_throw_of_a_player_over_median")->Iterations(1);

void Strongest(benchmark::State& state) {
    for (auto _ : state) Figure(state, PartOfMedian(AllThrown(), AllThrown().back()), 1.35);
}
BENCHMARK(Strongest)->Name("weapons_strongest_throw_of_a_player_over_median")->Iterations(1);

// The mean throw of whom the stages offer in that way.
double Offered(const char* way) {
    std::map<std::string, double> strength;
    for (const Tally& one : AllThrown()) strength.emplace(one.owner, one.people.Mean());
    double sum = 0;
    int count = 0;
    for (const auto& file : std::filesystem::directory_iterator("assets/settings/stages")) {
        const Json stage = ParseJson(Files::Read(file.path().string()).value_or("{}"));
        for (const Json& who : stage.value(way, Json::array())) sum += strength[who], ++count;
    }
    return sum / std::max(1, count);
}

void DearerStar(benchmark::State& state) {
    for (auto _ : state) {
        const double video = Offered("adAccessCharacters");
        FigureAtLeast(state, std::min(video / Offered("freeCharacters"), Offered("paidCharacter") / video),
                      1.05);
    }
}
BENCHMARK(DearerStar)->Name("weapons_least_gain_of_the_next_dearer_star")->Iterations(1);

}  // namespace

int PlayBalance(int throws, int first, int step) {
    if (step == 0) {
        const std::vector<Tally> all = PlayAll(throws);
        const double median = all[all.size() / 2].people.Mean();
        std::printf("%-20s %8s %6s %6s %6s %10s\n", "", "a throw", "", "hits", "lost", "computer's");
        for (const Tally& one : all)
            std::printf("%-20s %8.1f %6.2f %5.0f%% %6d %10.1f\n", one.weapon.c_str(), one.people.Mean(),
                        one.people.Mean() / median, 100.0 * one.people.hits / one.people.count,
                        one.people.lost, one.computer.Mean());
        return 0;
    }
    BeginShare(first);
    Duels duels;
    std::map<WeaponType, Ref<Character>> owners;
    for (const Ref<Character>& one : Cast())
        for (WeaponType weapon : one->AvailableWeapons()) owners.emplace(weapon, one);
    int number = 0;
    for (const auto& [weapon, owner] : owners) {
        if (number++ % step != first) continue;
        const Tally seen = duels.Play(owner, weapon, throws);
        std::cout << WriteJson(Json{{"weapon", seen.weapon},
                                    {"owner", seen.owner},
                                    {"people", seen.people.Write()},
                                    {"computer", seen.computer.Write()}})
                  << std::endl;
    }
    Host::End();
    return 0;
}
