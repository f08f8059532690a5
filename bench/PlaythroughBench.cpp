// Plays the whole campaign, from the first launch to the end of the last world. Simulated players of three
// skills buy whatever they can. Measures how many duels they lose and where, which fighters they play,
// whether they meet their own character as an opponent, and when there is nothing left to buy.
//
// `benchmarks --playthrough 7` plays one campaign and prints the results by world. The number also chooses
// the player: 0, 3, 6 … is a beginner, 1, 4, 7 … an average player, 2, 5, 8 … a good one.

#include <algorithm>
#include <cstdio>
#include <map>
#include <numeric>

#include "../tests/engine/TemporaryFolder.h"
#include "Benchmarks.h"
#include "Processes.h"
#include "SimulatedPlayer.h"
#include "engine/core/Clock.h"
#include "engine/core/Json.h"
#include "flow/campaign/StagesManager.h"
#include "game/abilities/AbilitySettings.h"
#include "game/characters/Character.h"
#include "game/characters/CharactersDatabase.h"
#include "game/match/LevelsManager.h"
#include "game/match/ObjectsSpawner.h"
#include "meta/AbilitiesManager.h"
#include "meta/StatisticsManager.h"

namespace {

class Playthrough : public Referable {
public:
    explicit Playthrough(int number) : simulatedPlayer(folder / "profile", std::uint64_t(number + 1)) {
        simulatedPlayer.playerSkill = PLAYER_SKILLS[std::size_t(number) % std::size(PLAYER_SKILLS)];
        Level::OnStageLevelStart.Connect(this, [this] { BeginDuel(); });
        Level::OnDecided.Connect(this, [this](bool isWon) {
            if (!std::exchange(isInDuel, false)) return;
            ++decided[world];
            lost[world] += !isWon;
            tries[stage] += !isWon;
        });
    }

    void Play() {
        constexpr int DUELS_PER_CALL = 5, MOST_DUELS = 1000;
        while (!hoursToEnd && simulatedPlayer.duels < MOST_DUELS) {
            const int before = simulatedPlayer.duels;
            simulatedPlayer.Play(DUELS_PER_CALL);
            if (simulatedPlayer.duels == before) break;  // stuck; SimulatedPlayer has reported it
        }
    }

    const std::vector<std::string>& Complaints() const { return simulatedPlayer.complaints; }
    Json Results() const {
        const int duels = Sum(duelsFought),
                  most = std::max_element(played.begin(), played.end(), [](auto& a, auto& b) {
                             return a.second < b.second;
                         })->second;
        Json seen = {{"skill", simulatedPlayer.playerSkill.name},
                     {"hours", hoursToEnd.value_or(0)},
                     {"duels", duels},
                     {"fighters", played.size()},
                     {"mostPlayed", 100.0 * most / duels},
                     {"mirrorMatches", mirrorMatches},
                     {"lastPurchase", LastPurchase()}};
        for (const auto& [number, count] : decided)
            seen["worlds"].push_back({{"decided", count}, {"lost", lost.at(number)}});
        for (const auto& [number, count] : tries) seen["tries"].push_back(count);
        return seen;
    }
    void Print() const {
        std::printf("%s\n", simulatedPlayer.playerSkill.name);
        for (const auto& [number, duels] : duelsFought)
            std::printf("world %d: %d duels, %.0f%% lost, left with %d coins and %d still for sale\n", number,
                        duels, 100.0 * lost.at(number) / std::max(1, decided.at(number)),
                        coinsLeft.at(number), unboughtPrice.at(number));
    }

private:
    static int Sum(const std::map<int, int>& counts) {
        return std::accumulate(counts.begin(), counts.end(), 0,
                               [](int sum, const auto& one) { return sum + one.second; });
    }
    double Hours() const { return (simulatedPlayer.seconds + Clock::RealTime()) / 3600; }

    void BeginDuel() {
        Ref<StagesManager> campaign = StagesManager::Instance();
        if (!campaign->IsActive || hoursToEnd) return;
        if (campaign->CurrentWorldIndex() < world) {  // the campaign starts again
            hoursToEnd = Hours();
            return;
        }
        world = campaign->CurrentWorldIndex();
        stage = campaign->StageNumber();
        isInDuel = true;
        ++duelsFought[world];
        tries.emplace(stage, 1);
        const Ref<LevelsManager> levels = LevelsManager::Instance();
        const CharacterNameType own = levels->FirstSelectedCharacter->CharacterNameType();
        ++played[own];
        mirrorMatches += own == levels->SecondSelectedCharacter->CharacterNameType();
        Shop();
    }

    // Buys the cheapest offer again and again, until the player can't afford another one.
    void Shop() {
        Ref<StatisticsManager> profile = StatisticsManager::Instance();
        Ref<AbilitiesManager> abilities = AbilitiesManager::Instance();
        for (;;) {
            int left = 0, least = std::numeric_limits<int>::max();
            std::function<void()> buy;
            auto offer = [&](int price, std::function<void()> how) {
                left += price;
                if (price >= least) return;
                least = price;
                buy = std::move(how);
            };
            const Ref<CharactersDatabase> cast =
                LevelsManager::Instance()->ObjectsSpawner()->CharactersDatabase();
            for (const auto& [who, data] : cast->CharacterDatas())
                if (Has(data.unlockType, CharacterUnlockType::Coins) && !profile->IsCharacterUnlocked(who))
                    offer(data.unlockCoins, [&profile, who = who, price = data.unlockCoins] {
                        profile->DecreaseCoins(price, "character", "");
                        profile->SetUnlockCharacter(who);
                    });
            for (const Ref<AbilitySettingsBase>& ability : abilities->UpgradableAbilities())
                if (abilities->IsAbilityUnlocked(ability->AbilityType) &&
                    abilities->HasAvailableUpgrade(ability->AbilityType))
                    offer(abilities->UpgradePrice(ability->AbilityType),
                          [&abilities, type = ability->AbilityType] { abilities->TryUpgradeAbility(type); });
            coinsLeft[world] = profile->Coins();
            unboughtPrice[world] = left;
            if (left == 0 && !hoursToBuyAll) hoursToBuyAll = Hours();
            if (!buy || least > profile->Coins()) return;
            buy();
        }
    }
    // Returns the moment at which everything has been bought, as a fraction of the campaign's duration. If
    // something is left at the end, assumes that the player buys it at the pace of the campaign's second
    // half.
    double LastPurchase() const {
        if (hoursToBuyAll) return *hoursToBuyAll / hoursToEnd.value_or(Hours());
        const int left = unboughtPrice.rbegin()->second,
                  bought = unboughtPrice.at(std::min(world, LAST_WORLD / 2)) - left;
        return 1 + 0.5 * left / std::max(bought, 1);
    }

    static constexpr int LAST_WORLD = 11;
    const TemporaryFolder folder;
    ::SimulatedPlayer simulatedPlayer;
    std::map<CharacterNameType, int> played;
    std::map<int, int> duelsFought, decided, lost, coinsLeft,
        unboughtPrice;         // by world; duels that the player quits aren't in `decided`
    std::map<int, int> tries;  // by stage
    std::optional<double> hoursToEnd, hoursToBuyAll;
    int world = 0, stage = 0, mirrorMatches = 0;
    bool isInDuel = false;
};

const std::vector<Json>& Playthroughs() {
    static const std::vector<Json> all = [] {
        constexpr int SEEDS = 6;       // with half as many, some benchmarks fail by chance
        std::vector<Json> allResults;  // fewer if a process fails
        ReadFromProcesses("--playthrough", SEEDS * int(std::size(PLAYER_SKILLS)),
                          [&](const std::string& line) {
                              Json seen = Json::parse(line, nullptr, false);
                              if (seen.is_object()) allResults.push_back(std::move(seen));
                          });
        return allResults;
    }();
    return all;
}

// Mean over all campaigns of players with this skill; null: of all players.
double Mean(const char* playerSkill, const std::function<double(const Json&)>& value) {
    double sum = 0;
    int count = 0;
    for (const Json& one : Playthroughs())
        if (!playerSkill || one.at("skill") == playerSkill) sum += value(one), ++count;
    return count > 0 ? sum / count : std::numeric_limits<double>::infinity();
}
double Mean(const char* playerSkill, const char* name) {
    return Mean(playerSkill, [=](const Json& one) { return double(one.at(name)); });
}

// Percentage of duels lost in these worlds.
double Lost(const char* playerSkill, std::size_t first, std::size_t last) {
    return Mean(playerSkill, [=](const Json& one) {
        double lost = 0, decided = 0;
        for (std::size_t i = first; i <= last && i < one.at("worlds").size(); ++i) {
            lost += double(one.at("worlds")[i].at("lost"));
            decided += double(one.at("worlds")[i].at("decided"));
        }
        return 100 * lost / std::max(1.0, decided);
    });
}
constexpr std::size_t FIRST = 1, LAST = 11;  // world 0 is the tutorial

// Percentage of duels that players fight with their most played fighter: the median, because a few players
// stay with one.
void MostPlayedFighter(benchmark::State& state) {
    std::vector<double> shares;
    for (auto _ : state)
        for (const Json& one : Playthroughs()) shares.push_back(one.at("mostPlayed"));
    std::ranges::sort(shares);
    ReportAtMost(state, shares.empty() ? 100 : shares[shares.size() / 2], 10);
}
BENCHMARK(MostPlayedFighter)->Name("playthrough_percent_of_duels_with_the_same_fighter")->Iterations(1);

void MirrorMatches(benchmark::State& state) {
    for (auto _ : state) ReportAtMost(state, Mean(nullptr, "mirrorMatches"), 0);
}
BENCHMARK(MirrorMatches)->Name("playthrough_mirror_matches")->Iterations(1);

// Players should buy the last item near the end of the campaign: after 90 to 120 % of it.
void LastPurchase(benchmark::State& state) {
    for (auto _ : state) ReportAtMost(state, std::abs(Mean(nullptr, "lastPurchase") - 1.05), 0.15);
}
BENCHMARK(LastPurchase)->Name("playthrough_last_purchase_distance_from_the_end")->Iterations(1);

void LostByTheAverage(benchmark::State& state) {
    for (auto _ : state) ReportAtMost(state, std::abs(Lost("average", FIRST, LAST) - 10), 3);
}
BENCHMARK(LostByTheAverage)->Name("playthrough_average_players_lost_percent_distance_from_10")->Iterations(1);

void LostByTheGood(benchmark::State& state) {
    for (auto _ : state) ReportAtMost(state, std::abs(Lost("good", FIRST, LAST) - 5), 2);
}
BENCHMARK(LostByTheGood)->Name("playthrough_good_players_lost_percent_distance_from_5")->Iterations(1);

void HarderLater(benchmark::State& state) {
    constexpr std::size_t HALF = 6;
    for (auto _ : state) ReportAtLeast(state, Lost("good", HALF + 1, LAST) - Lost("good", FIRST, HALF), 1);
}
BENCHMARK(HarderLater)->Name("playthrough_good_players_lost_percent_increase_in_later_worlds")->Iterations(1);

// Two worlds are allowed: the last but one is harder than the last, and chance may add another.
void HarderThanTheLast(benchmark::State& state) {
    int harder = 0;
    for (auto _ : state)
        for (std::size_t i = FIRST; i < LAST; ++i) harder += Lost(nullptr, i, i) > Lost(nullptr, LAST, LAST);
    ReportAtMost(state, harder, 2);
}
BENCHMARK(HarderThanTheLast)->Name("playthrough_worlds_harder_than_the_last")->Iterations(1);

// For each beginner, the stage that took the most tries counts.
void TriesOfBeginners(benchmark::State& state) {
    for (auto _ : state)
        ReportAtMost(
            state,
            Mean("beginner",
                 [](const Json& one) { return std::ranges::max(one.at("tries").get<std::vector<int>>()); }),
            7);
}
BENCHMARK(TriesOfBeginners)->Name("playthrough_beginners_most_tries_at_one_stage")->Iterations(1);

}  // namespace

int RunPlaythrough(int number, bool isVerbose) {
    Playthrough playthrough(number);
    playthrough.Play();
    for (const std::string& complaint : playthrough.Complaints())
        std::fprintf(stderr, "! %s\n", complaint.c_str());
    if (isVerbose) playthrough.Print();
    std::printf("%s\n", playthrough.Results().dump().c_str());
    return 0;
}
