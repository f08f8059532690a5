// Plays the whole campaign, from the first launch to the end of the last world. Simulated players of three
// skills buy whatever they can. Measures how many duels they lose and where, which fighters they play,
// whether they meet their own character as an opponent, and when there is nothing left to buy.
//
// `benchmarks --evening 7` plays one campaign and prints the results by world. The number also chooses the
// player: 0, 3, 6 … is a beginner, 1, 4, 7 … an average player, 2, 5, 8 … a good one.

#include <algorithm>
#include <cstdio>
#include <map>
#include <numeric>

#include "../tests/engine/TemporaryFolder.h"
#include "Figure.h"
#include "Life.h"
#include "Processes.h"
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

class Evening : public Referable {
public:
    explicit Evening(int number) : somebody(folder / "profile", std::uint64_t(number + 1)) {
        somebody.person = PEOPLE[std::size_t(number) % std::size(PEOPLE)];
        Level::OnStageLevelStart.Connect(this, [this] { BeginDuel(); });
        Level::OnDecided.Connect(this, [this](bool isWon) {
            if (!std::exchange(isInDuel, false)) return;
            ++decided[world];
            lost[world] += !isWon;
            tries[stage] += !isWon;
        });
    }

    void Play() {
        constexpr int AT_ONCE = 5, MOST_DUELS = 1000;
        while (!hoursToEnd && somebody.duels < MOST_DUELS) {
            const int before = somebody.duels;
            somebody.Play(AT_ONCE);
            if (somebody.duels == before) break;  // stuck; Life has reported it
        }
    }

    const std::vector<std::string>& Complaints() const { return somebody.complaints; }
    Json Seen() const {
        const int duels = Sum(fought),
                  most = std::max_element(played.begin(), played.end(), [](auto& a, auto& b) {
                             return a.second < b.second;
                         })->second;
        Json seen = {
            {"person", somebody.person.name}, {"hours", hoursToEnd.value_or(0)},    {"duels", duels},
            {"fighters", played.size()},      {"mostPlayed", 100.0 * most / duels}, {"doubles", doubles},
            {"lastPurchase", LastPurchase()}};
        for (const auto& [number, count] : decided)
            seen["worlds"].push_back({{"decided", count}, {"lost", lost.at(number)}});
        for (const auto& [number, count] : tries) seen["tries"].push_back(count);
        return seen;
    }
    void Tell() const {
        std::printf("%s\n", somebody.person.name);
        for (const auto& [number, duels] : fought)
            std::printf("world %d: %d duels, %.0f%% lost, left with %d coins and %d still for sale\n", number,
                        duels, 100.0 * lost.at(number) / std::max(1, decided.at(number)), purse.at(number),
                        forSale.at(number));
    }

private:
    static int Sum(const std::map<int, int>& counts) {
        return std::accumulate(counts.begin(), counts.end(), 0,
                               [](int sum, const auto& one) { return sum + one.second; });
    }
    double Hours() const { return (somebody.seconds + Clock::RealTime()) / 3600; }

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
        ++fought[world];
        tries.emplace(stage, 1);
        const Ref<LevelsManager> levels = LevelsManager::Instance();
        const CharacterNameType own = levels->FirstSelectedCharacter->CharacterNameType();
        ++played[own];
        doubles += own == levels->SecondSelectedCharacter->CharacterNameType();
        Shop();
    }

    // Buys the cheapest offer, until the coins don't suffice for another one.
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
            for (const Ref<AbilitySettingsBase>& trick : abilities->UpgradableAbilities())
                if (abilities->IsAbilityUnlocked(trick->AbilityType) &&
                    abilities->HasAvailableUpgrade(trick->AbilityType))
                    offer(abilities->UpgradePrice(trick->AbilityType),
                          [&abilities, type = trick->AbilityType] { abilities->TryUpgradeAbility(type); });
            purse[world] = profile->Coins();
            forSale[world] = left;
            if (left == 0 && !hoursToAll) hoursToAll = Hours();
            if (!buy || least > profile->Coins()) return;
            buy();
        }
    }
    // When everything has been bought, as a fraction of the whole campaign. If something is left at the end,
    // assumes that the player buys it at the pace of the campaign's second half.
    double LastPurchase() const {
        if (hoursToAll) return *hoursToAll / hoursToEnd.value_or(Hours());
        const int left = forSale.rbegin()->second,
                  bought = forSale.at(std::min(world, LAST_WORLD / 2)) - left;
        return 1 + 0.5 * left / std::max(bought, 1);
    }

    static constexpr int LAST_WORLD = 11;
    const TemporaryFolder folder;
    ::Life somebody;
    std::map<CharacterNameType, int> played;
    std::map<int, int> fought, decided, lost, purse, forSale;  // by world; some duels are never decided
    std::map<int, int> tries;                                  // by stage
    std::optional<double> hoursToEnd, hoursToAll;
    int world = 0, stage = 0, doubles = 0;
    bool isInDuel = false;
};

const std::vector<Json>& Evenings() {
    static const std::vector<Json> all = [] {
        constexpr int SEEDS = 6;  // with half as many, figures are sometimes short by chance
        std::vector<Json> told;   // fewer if a process fails
        ReadFromProcesses("--evening", SEEDS * int(std::size(PEOPLE)), [&](const std::string& line) {
            Json seen = Json::parse(line, nullptr, false);
            if (seen.is_object()) told.push_back(std::move(seen));
        });
        return told;
    }();
    return all;
}

// Mean over all campaigns of players with this skill; null: of all players.
double Mean(const char* person, const std::function<double(const Json&)>& value) {
    double sum = 0;
    int count = 0;
    for (const Json& one : Evenings())
        if (!person || one.at("person") == person) sum += value(one), ++count;
    return count > 0 ? sum / count : std::numeric_limits<double>::infinity();
}
double Mean(const char* person, const char* name) {
    return Mean(person, [=](const Json& one) { return double(one.at(name)); });
}

// Percentage of duels lost in these worlds.
double Lost(const char* person, std::size_t first, std::size_t last) {
    return Mean(person, [=](const Json& one) {
        double lost = 0, decided = 0;
        for (std::size_t i = first; i <= last && i < one.at("worlds").size(); ++i) {
            lost += double(one.at("worlds")[i].at("lost"));
            decided += double(one.at("worlds")[i].at("decided"));
        }
        return 100 * lost / std::max(1.0, decided);
    });
}
constexpr std::size_t FIRST = 1, LAST = 11;  // world 0 is the tutorial

// Percentage of duels played with the same fighter: the median, because a few players stay with one star.
void MostPlayedFighter(benchmark::State& state) {
    std::vector<double> shares;
    for (auto _ : state)
        for (const Json& one : Evenings()) shares.push_back(one.at("mostPlayed"));
    std::ranges::sort(shares);
    Figure(state, shares.empty() ? 100 : shares[shares.size() / 2], 10);
}
BENCHMARK(MostPlayedFighter)->Name("evening_percent_of_the_most_played_fighter")->Iterations(1);

void Doubles(benchmark::State& state) {
    for (auto _ : state) Figure(state, Mean(nullptr, "doubles"), 0);
}
BENCHMARK(Doubles)->Name("evening_duels_against_ones_double")->Iterations(1);

// Players should buy the last item near the end of the campaign: after 90 to 120 % of it.
void LastPurchase(benchmark::State& state) {
    for (auto _ : state) Figure(state, std::abs(Mean(nullptr, "lastPurchase") - 1.05), 0.15);
}
BENCHMARK(LastPurchase)->Name("evening_last_purchase_from_the_end")->Iterations(1);

void LostByTheAverage(benchmark::State& state) {
    for (auto _ : state) Figure(state, std::abs(Lost("average", FIRST, LAST) - 10), 3);
}
BENCHMARK(LostByTheAverage)->Name("evening_percent_lost_by_the_average_from_10")->Iterations(1);

void LostByTheGood(benchmark::State& state) {
    for (auto _ : state) Figure(state, std::abs(Lost("good", FIRST, LAST) - 5), 2);
}
BENCHMARK(LostByTheGood)->Name("evening_percent_lost_by_the_good_from_5")->Iterations(1);

void Harder(benchmark::State& state) {
    constexpr std::size_t HALF = 6;
    for (auto _ : state) FigureAtLeast(state, Lost("good", HALF + 1, LAST) - Lost("good", FIRST, HALF), 1);
}
BENCHMARK(Harder)->Name("evening_percent_more_lost_by_the_good_in_later_worlds")->Iterations(1);

// The last world but one is harder than the last; chance may add another one.
void HarderThanTheLast(benchmark::State& state) {
    int harder = 0;
    for (auto _ : state)
        for (std::size_t i = FIRST; i < LAST; ++i) harder += Lost(nullptr, i, i) > Lost(nullptr, LAST, LAST);
    Figure(state, harder, 2);
}
BENCHMARK(HarderThanTheLast)->Name("evening_worlds_harder_than_the_last")->Iterations(1);

// For each beginner, the stage that took the most tries counts.
void TriesOfBeginners(benchmark::State& state) {
    for (auto _ : state)
        Figure(
            state,
            Mean("beginner",
                 [](const Json& one) { return std::ranges::max(one.at("tries").get<std::vector<int>>()); }),
            7);
}
BENCHMARK(TriesOfBeginners)->Name("evening_most_tries_of_beginners_at_one_stage")->Iterations(1);

}  // namespace

int PlayEvening(int number, bool isTold) {
    Evening evening(number);
    evening.Play();
    for (const std::string& complaint : evening.Complaints())
        std::fprintf(stderr, "! %s\n", complaint.c_str());
    if (isTold) evening.Tell();
    std::printf("%s\n", evening.Seen().dump().c_str());
    return 0;
}
