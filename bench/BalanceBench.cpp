// Compares the weapons by the damage of a throw, in matches of three against three. The weapons are thrown by
// simulated players of different skill, and by the computer player. No weapon should be much better than all
// others, and none useless. Only the simulated players' throws are judged: if the computer player is better
// with a weapon, the campaign's stages make up for it with the fighters' health.
//
// `benchmarks --balance 300` makes 300 throws with each weapon and prints all weapons, the weakest first.

#include <algorithm>
#include <cmath>
#include <cstdio>
#include <filesystem>
#include <iostream>
#include <map>
#include <thread>

#include "Benchmarks.h"
#include "Processes.h"
#include "SimulatedThrower.h"
#include "engine/core/Json.h"
#include "engine/host/Files.h"
#include "engine/host/Host.h"
#include "game/WeaponType.h"
#include "game/characters/Character.h"
#include "game/match/GameType.h"
#include "game/match/LevelsManager.h"
#include "game/match/ObjectsSpawner.h"

namespace {

constexpr int THROWS_OF_A_MATCH = 4;  // per side, as many as in a duel
constexpr double STEP = 1.0 / 60, LONGEST_THROW = 40;
constexpr float HEALTH = 100,
                ENDLESS_HEALTH = 100'000;  // no target dies, so each throw meets all three

// Results of one side's throws.
struct ThrowResults {
    int count = 0, hits = 0;
    int outOfBounds = 0;  // fighters who were knocked out of bounds, which kills them at once
    double sum = 0, squares = 0;

    void Add(const ThrowResults& other) {
        count += other.count;
        hits += other.hits;
        outOfBounds += other.outOfBounds;
        sum += other.sum;
        squares += other.squares;
    }
    static ThrowResults Read(const Json& json) { return {json[0], json[1], json[2], json[3], json[4]}; }
    Json Write() const { return {count, hits, outOfBounds, sum, squares}; }
    double Mean() const { return sum / std::max(1, count); }
    double VarianceOfMean() const { return (squares / count - Mean() * Mean()) / count; }
};
struct WeaponResults {
    std::string weapon, owner;
    ThrowResults people, computer;
};

// Plays matches of three against three in which both teams throw the same weapon. The character that it
// belongs to is on the left.
class WeaponTester {
public:
    WeaponTester() {
        Host::AddObserver([this](const std::string& event, const Json&) {
            if (event == "OnTurnStart") hasBegun = true;
        });
    }
    WeaponResults Play(const Ref<Character>& owner, WeaponType weapon, int throws) {
        tally = {ToText(weapon), ToText(owner->CharacterNameType()), {}, {}};
        for (int i = 0; tally.people.count < throws; ++i)
            PlayMatch(owner, weapon, PLAYER_SKILLS[std::size_t(i) % std::size(PLAYER_SKILLS)]);
        return tally;
    }

private:
    void PlayMatch(const Ref<Character>& owner, WeaponType weapon, const PlayerSkill& skill) {
        Ref<LevelsManager> levels = LevelsManager::Instance();
        const Ref<Character> other = levels->ObjectsSpawner()->GetCharacter(
            owner->CharacterNameType() == CharacterNameType::Magician ? CharacterNameType::RobinHood
                                                                      : CharacterNameType::Magician);
        for (const Ref<Character>& one : {owner, other}) one->SetAvailableWeapons({weapon});
        levels->FirstSelectedCount = levels->SecondSelectedCount = 3;
        BeginMatch(owner, other, GameType::VSComputer);
        thrower.BeginDuel(skill, 1);

        hasBegun = false;
        double seconds = 0;
        for (int turn = -1; turn < 2 * THROWS_OF_A_MATCH && seconds < LONGEST_THROW; seconds += STEP) {
            Host::NextFrame();
            Ref<Level> match = levels->CurrentLevel();
            if (!match) continue;
            thrower.Update(*match);
            if (!std::exchange(hasBegun, false)) continue;
            if (++turn > 0 && !Count(*match)) return;
            seconds = 0;
            for (int side : {1, 2})
                for (const Ref<Character>& one : match->teams.Team(side).characters) {
                    one->SetMaxHealth(ENDLESS_HEALTH);
                    one->ForceHealth(ENDLESS_HEALTH);
                }
        }
    }
    // Adds up the damage of the last throw. The turn has already changed, so its targets are now the active
    // team. Returns false if one of them was knocked out of bounds.
    bool Count(const Level& match) {
        ThrowResults one{.count = 1};
        for (const Ref<Character>& victim : match.teams.ActiveCharacters()) {
            const float damage = ENDLESS_HEALTH - victim->Health();
            one.sum += std::min(damage, HEALTH);
            one.outOfBounds += damage >= ENDLESS_HEALTH;
        }
        one.hits = one.sum > 0;
        one.squares = one.sum * one.sum;
        (match.teams.IsActiveFirstTeam() ? tally.computer : tally.people).Add(one);
        return one.outOfBounds == 0;
    }

    WeaponResults tally;
    SimulatedThrower thrower;
    bool hasBegun = false;
};

// Measures all weapons, with one process per processor.
std::vector<WeaponResults> PlayAll(int throws) {
    std::vector<WeaponResults> all;
    ReadFromProcesses(
        Format("--balance {}", throws), int(std::max(1u, std::thread::hardware_concurrency())),
        [&](const std::string& line) {
            const Json seen = ParseJson(line);
            all.push_back({seen.at("weapon"), seen.at("owner"), ThrowResults::Read(seen.at("people")),
                           ThrowResults::Read(seen.at("computer"))});
        });
    std::sort(all.begin(), all.end(), [](const WeaponResults& a, const WeaponResults& b) {
        return a.people.Mean() < b.people.Mean();
    });
    return all;
}

const std::vector<WeaponResults>& QuickResults() {
    constexpr int QUICK_THROWS = 80;
    static const std::vector<WeaponResults> played = PlayAll(QUICK_THROWS);
    return played;
}

// Returns a weapon's mean damage per throw, relative to the median weapon. With few throws, chance
// exaggerates the differences, so the estimated share of chance is removed.
double RatioToMedian(const std::vector<WeaponResults>& all, const WeaponResults& one) {
    const double median = all[all.size() / 2].people.Mean();
    double variance = 0, noise = 0;
    for (const WeaponResults& each : all) {
        variance += std::pow(each.people.Mean() - median, 2);
        noise += each.people.VarianceOfMean();
    }
    return 1 + (one.people.Mean() / median - 1) * std::sqrt(std::max(0.0, 1 - noise / variance));
}

void Weakest(benchmark::State& state) {
    for (auto _ : state) ReportAtLeast(state, RatioToMedian(QuickResults(), QuickResults().front()), 0.75);
}
BENCHMARK(Weakest)->Name("weapons_weakest_to_median_damage")->Iterations(1);

void Strongest(benchmark::State& state) {
    for (auto _ : state) ReportAtMost(state, RatioToMedian(QuickResults(), QuickResults().back()), 1.35);
}
BENCHMARK(Strongest)->Name("weapons_strongest_to_median_damage")->Iterations(1);

// Mean damage per throw of the characters that the stages list under this key of their settings.
double MeanDamageOffered(const char* settingsKey) {
    std::map<std::string, double> strength;
    for (const WeaponResults& one : QuickResults()) strength.emplace(one.owner, one.people.Mean());
    double sum = 0;
    int count = 0;
    for (const auto& file : std::filesystem::directory_iterator("assets/settings/stages")) {
        const Json stage = ParseJson(Files::Read(file.path().string()).value_or("{}"));
        for (const Json& who : stage.value(settingsKey, Json::array())) sum += strength[who], ++count;
    }
    return sum / std::max(1, count);
}

void PricierCharacter(benchmark::State& state) {
    for (auto _ : state) {
        const double video = MeanDamageOffered("adAccessCharacters");
        ReportAtLeast(
            state,
            std::min(video / MeanDamageOffered("freeCharacters"), MeanDamageOffered("paidCharacter") / video),
            1.05);
    }
}
BENCHMARK(PricierCharacter)->Name("weapons_least_damage_ratio_between_price_levels")->Iterations(1);

}  // namespace

int PlayBalance(int throws, int first, int step) {
    if (step == 0) {
        const std::vector<WeaponResults> all = PlayAll(throws);
        const double median = all[all.size() / 2].people.Mean();
        std::printf("%-20s %8s %6s %6s %6s %10s\n", "", "a throw", "", "hits", "lost", "computer's");
        for (const WeaponResults& one : all)
            std::printf("%-20s %8.1f %6.2f %5.0f%% %6d %10.1f\n", one.weapon.c_str(), one.people.Mean(),
                        one.people.Mean() / median, 100.0 * one.people.hits / one.people.count,
                        one.people.outOfBounds, one.computer.Mean());
        return 0;
    }
    BeginWorkerGame(first);
    WeaponTester tester;
    std::map<WeaponType, Ref<Character>> owners;
    for (const Ref<Character>& one : Cast())
        for (WeaponType weapon : one->AvailableWeapons()) owners.emplace(weapon, one);
    int number = 0;
    for (const auto& [weapon, owner] : owners) {
        if (number++ % step != first) continue;
        const WeaponResults seen = tester.Play(owner, weapon, throws);
        std::cout << WriteJson(Json{{"weapon", seen.weapon},
                                    {"owner", seen.owner},
                                    {"people", seen.people.Write()},
                                    {"computer", seen.computer.Write()}})
                  << std::endl;
    }
    Host::End();
    return 0;
}
