// The campaign as an evening: whom one plays, whether one meets one's double, how many duels one wins, and
// when there is nothing left to buy. Somebody plays it through as people do, and buys whatever he can.
//
// `benchmarks --evening 7` plays one with that seed and tells it world by world.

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
    explicit Evening(int seed) : somebody(folder / "profile", std::uint64_t(seed)) {
        somebody.skill = {.guess = 8, .keeps = 0.45f, .hand = 3};  // neither weak nor good
        Level::OnStageLevelStart.Connect(this, [this] { BeginDuel(); });
        Level::OnDecided.Connect(this, [this](bool isWon) {
            if (!std::exchange(isInDuel, false)) return;
            auto& [duels, wins] = decided[world];
            ++duels;
            wins += isWon;
        });
    }

    void Play() {
        constexpr int AT_ONCE = 5, MOST_DUELS = 700;
        while (!hoursToEnd && somebody.duels < MOST_DUELS) {
            const int before = somebody.duels;
            somebody.Play(AT_ONCE);
            if (somebody.duels == before) break;  // he is stuck, and says so elsewhere
        }
    }

    const std::vector<std::string>& Complaints() const { return somebody.complaints; }
    Json Seen() const {
        const int duels = Sum(fought),
                  most = std::max_element(played.begin(), played.end(), [](auto&a, auto&b) {
                             return a.second < b.second;
                         })->second;
        return {{"hours", hoursToEnd.value_or(0)},
                {"duels", duels},
                {"fighters", played.size()},
                {"mostPlayed", 100.0 * most / duels},
                {"doubles", doubles},
                {"lastPurchase", LastPurchase()},
                {"wonFirst", Won(1)},
                {"wonLast", Won(10)}};
    }
    void Tell() const {
        for (const auto& [number, duels] : fought)
            std::printf("world %d: %d duels, %.0f%% won, left with %d coins and %d still for sale\n", number,
                        duels, Won(number), purse.at(number), forSale.at(number));
    }

private:
    static int Sum(const std::map<int, int>& counts) {
        return std::accumulate(counts.begin(), counts.end(), 0,
                               [](int sum, const auto& one) { return sum + one.second; });
    }
    // In % of those that he didn't leave.
    double Won(int number) const {
        const auto found = decided.find(number);
        return found == decided.end() ? 0 : 100.0 * found->second.wins / found->second.duels;
    }
    double Hours() const { return (somebody.seconds + Clock::RealTime()) / 3600; }

    void BeginDuel() {
        Ref<StagesManager> campaign = StagesManager::Instance();
        if (!campaign->IsActive || hoursToEnd) return;
        if (campaign->CurrentWorldIndex() > LAST_WORLD) {
            hoursToEnd = Hours();
            return;
        }
        world = campaign->CurrentWorldIndex();
        isInDuel = true;
        ++fought[world];
        const Ref<LevelsManager> levels = LevelsManager::Instance();
        const CharacterNameType own = levels->FirstSelectedCharacter->CharacterNameType();
        ++played[own];
        doubles += own == levels->SecondSelectedCharacter->CharacterNameType();
        Shop();
    }

    // The cheapest first, for as long as the purse lasts.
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
    // As a part of the whole campaign. What is left at its end would be bought at the pace of its second
    // half.
    double LastPurchase() const {
        if (hoursToAll) return *hoursToAll / hoursToEnd.value_or(Hours());
        const int left = forSale.rbegin()->second,
                  bought = forSale.at(std::min(world, LAST_WORLD / 2)) - left;
        return 1 + 0.5 * left / std::max(bought, 1);
    }

    static constexpr int LAST_WORLD = 10;  // an encore follows
    const TemporaryFolder folder;
    ::Life somebody;
    std::map<CharacterNameType, int> played;
    struct Tally {
        int duels = 0, wins = 0;
    };
    std::map<int, int> fought, purse, forSale;  // by world
    std::map<int, Tally> decided;
    std::optional<double> hoursToEnd, hoursToAll;
    int world = 0, doubles = 0;
    bool isInDuel = false;
};

// The mean of a few.
const std::map<std::string, double>& Evenings() {
    static const std::map<std::string, double> mean = [] {
        constexpr int COUNT = 8;
        std::map<std::string, double> sum;
        int told = 0;  // somebody's evening may come to nothing
        ReadFromProcesses("--evening", COUNT, [&](const std::string& line) {
            const Json seen = Json::parse(line, nullptr, false);
            if (!seen.is_object()) return;
            ++told;
            for (const auto& [name, value] : seen.items()) sum[name] += value.get<double>();
        });
        for (auto& [name, value] : sum) value /= told;
        return sum;
    }();
    return mean;
}

// How far that is from what it should be.
void Show(benchmark::State& state, const char* name, double wanted, double aim) {
    for (auto _ : state) {
    }
    const auto seen = Evenings().find(name);
    if (seen == Evenings().end()) return state.SkipWithError("no evening came to its end");
    Figure(state, std::abs(seen->second - wanted), aim);
}

void MostPlayedFighter(benchmark::State& state) {  // % of all duels
    Show(state, "mostPlayed", 0, 10);
}
void Doubles(benchmark::State& state) {
    Show(state, "doubles", 0, 0);
}
void LastPurchaseFromLastStage(benchmark::State& state) {  // as a part of the campaign
    Show(state, "lastPurchase", 1, 0.2);
}
// A middling player wins nearly all at first, and fewer later.
void WonInTheFirstWorld(benchmark::State& state) {  // % of the duels
    Show(state, "wonFirst", 97, 5);
}
void WonInTheLastWorld(benchmark::State& state) {
    Show(state, "wonLast", 70, 10);
}
BENCHMARK(MostPlayedFighter)->Name("evening_percent_of_the_most_played_fighter")->Iterations(1);
BENCHMARK(Doubles)->Name("evening_duels_against_ones_double")->Iterations(1);
BENCHMARK(LastPurchaseFromLastStage)->Name("evening_last_purchase_from_last_stage")->Iterations(1);
BENCHMARK(WonInTheFirstWorld)->Name("evening_percent_won_in_world_1_from_97")->Iterations(1);
BENCHMARK(WonInTheLastWorld)->Name("evening_percent_won_in_world_10_from_70")->Iterations(1);

}  // namespace

int PlayEvening(int seed, bool isTold) {
    Evening evening(seed + 1);
    evening.Play();
    for (const std::string& complaint : evening.Complaints())
        std::fprintf(stderr, "! %s\n", complaint.c_str());
    if (isTold) evening.Tell();
    std::printf("%s\n", evening.Seen().dump().c_str());
    return 0;
}
