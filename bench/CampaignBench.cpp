// Plays the whole campaign with simulated players of different skill, and counts the stages that each of them
// wins. In the first world, nobody should get stuck; in all worlds together, nobody should win every stage.
//
// `benchmarks --campaign 8` plays each stage 8 times with each player and prints the results by stage;
// `--campaign 8 3` plays only the third world.

#include <algorithm>
#include <cstdio>
#include <iostream>
#include <map>
#include <numeric>
#include <thread>

#include "Benchmarks.h"
#include "Processes.h"
#include "SimulatedThrower.h"
#include "engine/core/Clock.h"
#include "engine/core/Json.h"
#include "engine/host/Host.h"
#include "flow/campaign/StagesManager.h"
#include "game/characters/Character.h"
#include "game/fatalities/FatalityManager.h"
#include "game/match/LevelsManager.h"

namespace {

constexpr int SKILL_COUNT = int(std::size(PLAYER_SKILLS));
constexpr double LONGEST_STAGE = 900;
// Also the length of the vectors in Outcome, which Add relies on. Further duels of a stage would
// be left out of them.
constexpr std::size_t MOST_DUELS = 3;  // per stage

// Holds either a single stage, with `stages` 1, or the sum of many. PlayAll fills it by position,
// so a change in the order of the fields must be repeated there.
struct Outcome {
    int stages = 0, won = 0, lostInLastDuel = 0;  // stages that were played, won, and lost in their last duel
    int throws = 0, hits = 0;
    int outnumbered = 0, outnumberedWon = 0;  // duels that one survivor began against three or more
    double seconds = 0;
    double healthLeft = 0;  // share of their health that the opponents kept, added up over lost stages
    std::vector<int> duelsFought = std::vector<int>(MOST_DUELS),
                     duelsWon = duelsFought;  // duels by index in the stage

    void Add(const Outcome& other) {
        for (std::size_t i = 0; i < MOST_DUELS; ++i) {
            duelsFought[i] += other.duelsFought[i];
            duelsWon[i] += other.duelsWon[i];
        }
        stages += other.stages;
        won += other.won;
        lostInLastDuel += other.lostInLastDuel;
        throws += other.throws;
        hits += other.hits;
        outnumbered += other.outnumbered;
        outnumberedWon += other.outnumberedWon;
        seconds += other.seconds;
        healthLeft += other.healthLeft;
    }
    int Lost() const { return stages - won; }
    // Share of all duels fought, whatever their index: with 2, 1 and 1 fought and 1, 1 and 0 won,
    // it is 2 / 4 = 0.5. Without any duel it is 0.
    double DuelsWon() const {
        return double(std::accumulate(duelsWon.begin(), duelsWon.end(), 0)) /
               std::max(1, std::accumulate(duelsFought.begin(), duelsFought.end(), 0));
    }
};

// Plays one stage per call of Play and can be used again for the next. The game's events only set
// hasHit; Update later turns it into at most one hit per throw, however many opponents were hurt.
class StagePlayer : public Referable {
public:
    StagePlayer() {
        // Damage to the player's own team is no hit. Before the first duel of a stage there is no
        // match to ask for the teams.
        CharacterBase::OnHurt.Connect(this, [this](CharacterBase* one, float) {
            hasHit |= match && match->teams.IsSecondTeamCharacter(Ref<CharacterBase>(one));
        });
        FatalityManager::OnFatalityStart.Connect(this, [this] { hasHit = true; });
    }

    // `stage` counts from 0, although it is printed from 1. The loop advances the game frame by
    // frame and treats each new Level as the next duel. It ends with a lost duel, with the stage's
    // last duel, when the time is up, or when the host stops.
    Outcome Play(const PlayerSkill& skill, int world, int stage) {
        tally = {.stages = 1};
        duel = 0;
        BeginStage(world, stage);
        // With no match stored, the first one that appears is taken for a new duel below.
        match = nullptr;
        const double start = Clock::RealTime();
        while (Clock::RealTime() < start + LONGEST_STAGE && Host::NextFrame()) {
            ClosePopup();
            Ref<Level> now = Match();
            if (!now) continue;  // no match exists during the screen transition
            if (now != match) {
                // Books the previous duel, so it must come before the flags are set for the new
                // one. In the first duel there is nothing to book, as isInDuel is still false.
                CountDuel();
                match = now;
                isInDuel = true;
                isOutnumbered = match->teams.AliveFirstCharacters().size() == 1 &&
                                match->teams.AliveSecondCharacters().size() > 2;
                thrower.BeginDuel(skill, 1);
            }
            // Stored in each frame, because CountDuel needs the result when the finished match may
            // already have been replaced.
            wasWon = match->IsLevelFinished && match->IsFirstTeamWin;
            if (!match->IsLevelFinished) {
                // While the duel runs, the simulated player acts. After a won duel with a
                // successor, neither branch applies, and the loop just lets frames pass until the
                // next match appears.
                Update();
            } else if (!match->IsFirstTeamWin || !match->CurrentSettings().hasNextDuel) {
                break;
            }
        }
        // The last duel has no successor that would book it. If the time ran out during a duel, it
        // counts as fought but not won.
        CountDuel();
        tally.seconds = Clock::RealTime() - start;
        if (tally.seconds >= LONGEST_STAGE)
            std::fprintf(stderr, "stage %d.%d didn't end within %.0f s\n", world, stage + 1, LONGEST_STAGE);
        tally.won = match && match->IsLevelFinished && match->IsFirstTeamWin;
        if (!tally.won && match) {
            // For example, opponents with 120 of 300 health left add 0.4. Won stages add nothing,
            // so the sum is later divided by the lost stages.
            tally.healthLeft =
                match->teams.SecondCharactersHealthSum() / match->teams.SecondCharactersMaxHealthSum();
            tally.lostInLastDuel = !match->CurrentSettings().hasNextDuel;
        }
        return tally;
    }

private:
    static Ref<Level> Match() { return LevelsManager::Instance()->CurrentLevel(); }

    void CountDuel() {
        // The exchange makes sure that a duel is booked once, even if this is called again without
        // a new one. `duel` moves on only after both vectors have used it.
        if (std::exchange(isInDuel, false) && duel < MOST_DUELS) {
            ++tally.duelsFought[duel];
            tally.duelsWon[duel++] += wasWon;
        }
        tally.outnumbered += isOutnumbered;
        tally.outnumberedWon += isOutnumbered && wasWon;
        isOutnumbered = false;
    }

    void Update() {
        if (!thrower.Update(*match)) return;
        // Clears the flag too, so what happens from here on is credited to the next throw.
        tally.hits += std::exchange(hasHit, false);
        ++tally.throws;
    }

    SimulatedThrower thrower;
    Outcome tally;
    std::size_t duel = 0;
    Ref<Level> match;
    bool hasHit = false, isOutnumbered = false, isInDuel = false, wasWon = false;
};

struct Stage {
    int world, stage;
    // Compares the world first and then the stage, so that the map, and with it the printed table,
    // follows the order of the campaign.
    auto operator<=>(const Stage&) const = default;
};
using Results = std::map<Stage, Outcome[SKILL_COUNT]>;

void PlayInWorker(int times, int onlyWorld, int first, int step) {
    BeginWorkerGame(first);
    StagePlayer player;
    int number = 0;
    // Every worker runs through the same loops in the same order and only differs in which
    // combinations it plays. The rounds are outermost, so that each stage has been played once
    // before any is repeated.
    for (int round = 0; round < times; ++round)
        for (const Ref<WorldConfiguration>& world : StagesManager::Instance()->Worlds())
            for (int stage = 0; stage < int(world->Stages().size()); ++stage)
                for (int playerSkill = 0; playerSkill < SKILL_COUNT; ++playerSkill) {
                    if (world->Id() == 0 || (onlyWorld && world->Id() != onlyWorld)) continue;
                    // Shares the work without any communication: with 4 workers, worker 1 plays
                    // the numbers 1, 5, 9 and so on. Worlds left out above don't use up a number,
                    // in any worker.
                    if (number++ % step != first) continue;
                    const Outcome seen = player.Play(PLAYER_SKILLS[playerSkill], world->Id(), stage);
                    // Each stage gives one line of JSON, and std::endl flushes it, so it doesn't
                    // stay in the buffer while the next stage is played.
                    std::cout << WriteJson(Json{{"world", world->Id()},
                                                {"stage", stage + 1},
                                                {"skill", playerSkill},
                                                {"won", seen.won},
                                                {"lostInLastDuel", seen.lostInLastDuel},
                                                {"throws", seen.throws},
                                                {"hits", seen.hits},
                                                {"outnumbered", seen.outnumbered},
                                                {"outnumberedWon", seen.outnumberedWon},
                                                {"seconds", seen.seconds},
                                                {"healthLeft", seen.healthLeft},
                                                {"duelsFought", seen.duelsFought},
                                                {"duelsWon", seen.duelsWon}})
                              << std::endl;
                }
    Host::End();
}

// Uses only half of the processors, because it takes long and shouldn't block the machine.
Results PlayAll(int times, int onlyWorld) {
    Results all;
    ReadFromProcesses(
        Format("--campaign {} {}", times, onlyWorld),
        int(std::max(1u, std::thread::hardware_concurrency() / 2)), [&](const std::string& line) {
            const Json seen = ParseJson(line);
            // A stage seen for the first time gets an array of empty outcomes. The 1 is the number
            // of stages; the other values follow the order of Outcome's fields.
            all[{seen.at("world"), seen.at("stage")}][int(seen.at("skill"))].Add(
                {1, seen.at("won"), seen.at("lostInLastDuel"), seen.at("throws"), seen.at("hits"),
                 seen.at("outnumbered"), seen.at("outnumberedWon"), seen.at("seconds"), seen.at("healthLeft"),
                 seen.at("duelsFought"), seen.at("duelsWon")});
        });
    return all;
}

// Percentage of stages won by a player who never aims: the best of several fixed angles, from the second
// world on. This player uses no abilities; with them, about 20 % more stages would be won.
void WinWithoutAim(benchmark::State& state) {
    for (auto _ : state) {
        std::map<float, Outcome> throws;
        ReadFromProcesses("--without-aim", int(std::max(1u, std::thread::hardware_concurrency() / 2)),
                          [&](const std::string& line) {
                              const Json seen = ParseJson(line);
                              throws[seen.at("degrees")].Add({.stages = 1, .won = seen.at("won")});
                          });
        double most = 0;
        // One angle has to serve for all stages: if 12 degrees win 30 % and 16 degrees win 35 %,
        // the result is 35, even if they win different stages.
        for (const auto& [degrees, seen] : throws) most = std::max(most, 100.0 * seen.won / seen.stages);
        ReportAtMost(state, most, 40);
    }
}
BENCHMARK(WinWithoutAim)->Name("campaign_percent_of_stages_won_without_aiming")->Iterations(1);

void Print(const std::string& name, const Outcome (&people)[SKILL_COUNT]) {
    std::printf("%-10s", name.c_str());
    for (const Outcome& one : people) std::printf(" %8.0f%%", 100.0 * one.won / std::max(1, one.stages));
    std::printf("   duels");
    for (const Outcome& one : people) std::printf(" %3.0f%%", 100 * one.DuelsWon());
    Outcome sum;
    for (const Outcome& one : people) sum.Add(one);
    std::printf("   %5.0f s", sum.seconds / std::max(1, sum.stages));
    // Without a lost stage there is nothing to divide by. With two lost stages, in which 0.4 and
    // 0.6 of the health were left, it prints 50 %.
    if (sum.Lost() > 0)
        std::printf("   %3.0f%% of health left, %3.0f%% in the last duel", 100 * sum.healthLeft / sum.Lost(),
                    100.0 * sum.lostInLastDuel / sum.Lost());
    std::printf("\n");
}

}  // namespace

int PlayWithoutAim(int first, int step) {
    constexpr int TIMES = 2;
    BeginWorkerGame(first);
    StagePlayer player;
    int number = 0;
    // Each angle plays the same stages, so their percentages can be compared.
    for (float degrees : {12.f, 16.f, 20.f})  // other angles win less often
        for (const Ref<WorldConfiguration>& world : StagesManager::Instance()->Worlds())
            for (int i = 0; i < TIMES * int(world->Stages().size()); ++i) {
                // The worlds below 2 are skipped before the number is increased, so all workers
                // agree on the numbering.
                if (world->Id() < 2 || number++ % step != first) continue;
                const PlayerSkill playerSkill{"blind", 0, 0, 1.5f, 0.85f, 0, degrees};
                // The division repeats each stage: with TIMES 2, i = 0 and 1 play stage 0, and 2
                // and 3 play stage 1.
                const Outcome seen = player.Play(playerSkill, world->Id(), i / TIMES);
                std::cout << WriteJson(Json{{"degrees", degrees}, {"won", seen.won}}) << std::endl;
            }
    Host::End();
    return 0;
}

int PlayCampaign(int times, int onlyWorld, int first, int step) {
    if (step > 0) {
        PlayInWorker(times, onlyWorld, first, step);
        return 0;
    }
    std::printf("%-10s", "won by");
    // As wide as a percentage in Print, ten characters with the space, so the names stand above
    // their columns.
    for (const PlayerSkill& one : PLAYER_SKILLS) std::printf(" %9s", one.name);
    std::printf("   a stage     when lost\n");
    std::map<int, Outcome[SKILL_COUNT]> worlds;
    Outcome people[SKILL_COUNT];
    for (const auto& [stage, seen] : PlayAll(times, onlyWorld)) {
        Print(Format("{}.{}", stage.world, stage.stage), seen);
        // Adds the same outcome to both sums, one per world and one over everything.
        for (int i = 0; i < SKILL_COUNT; ++i) worlds[stage.world][i].Add(seen[i]), people[i].Add(seen[i]);
    }
    for (const auto& [world, seen] : worlds) Print(Format("world {}", world), seen);
    for (int i = 0; i < SKILL_COUNT; ++i)
        std::printf("%s: %.0f%% of the throws hit; one survivor against three wins %.0f%% of %d duels\n",
                    PLAYER_SKILLS[i].name, 100.0 * people[i].hits / people[i].throws,
                    100.0 * people[i].outnumberedWon / std::max(1, people[i].outnumbered),
                    people[i].outnumbered);
    return 0;
}
