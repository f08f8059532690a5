// Plays at least 200 turns of computer against computer, with every weapon. Checks rules for each turn, and
// measures processor time and memory.

#include <unistd.h>

#include <cstdio>
#include <ctime>
#include <fstream>
#include <iostream>
#include <map>
#include <set>

#include "Benchmarks.h"
#include "engine/core/Clock.h"
#include "engine/core/Json.h"
#include "engine/core/Random.h"
#include "engine/host/Host.h"
#include "engine/host/Signals.h"
#include "engine/render/Device.h"
#include "engine/scene/Resources.h"
#include "flow/GameManager.h"
#include "flow/Kestrev.h"
#include "flow/campaign/StagesManager.h"
#include "game/WeaponType.h"
#include "game/characters/Character.h"
#include "game/characters/MaskManager.h"
#include "game/match/Level.h"
#include "game/match/LevelsManager.h"
#include "game/match/ObjectsSpawner.h"
#include "game/weapons/WeaponGeneral.h"
#include "meta/TutorialManager.h"
#include "ui/BaseKestrevPopup.h"
#include "ui/PopupManager.h"
#include "utils/ObjectPool.h"

namespace {

// Plays computer against computer in a process of its own, and reports what it finds as several
// benchmarks. The first benchmark that needs a result starts this same program with --play, which
// ends in PlayDuels. There Endurance plays short matches until enough turns are over and each
// weapon was seen, then a long one that shows whether objects or memory pile up. The results come
// back as one line of JSON, which is kept for the other benchmarks. The functions at the end start
// games, matches and stages.
constexpr int TURNS = 200, TURNS_OF_A_MATCH = 5, TURNS_OF_A_LONG_MATCH = 60;
constexpr double LONGEST_TURN = 30, FRAME = 1.0 / 60;

// This is the time the process spent computing, so time spent asleep doesn't count.
double ProcessorSeconds() {
    return double(std::clock()) / CLOCKS_PER_SEC;
}
double Megabytes() {
    long pages = 0, resident = 0;
    // The second number is what is resident in memory, in pages: 25600 pages of 4096 bytes give
    // 104.9 MB.
    std::ifstream("/proc/self/statm") >> pages >> resident;
    return double(resident * sysconf(_SC_PAGESIZE)) / 1e6;
}
void WaitSeconds(double seconds) {
    // Counts frames and takes each for a 60th of a second, without looking at a clock.
    for (double passed = 0; passed < seconds; passed += FRAME) Host::NextFrame();
}
// Counts objects, to find those that are left behind. A weapon counts as one object, whatever its number of
// parts: a match keeps the last ten weapons, and it depends on chance which ones these are. Objects in pools
// don't count, as they are used again; nor do wounds, as a body part gets at most three.
int CountObjects(const std::vector<SceneObject*>& objects) {
    int count = 0;
    // A decal is left out with all that hangs below it. A root with two plain children, one of
    // which carries a wound, gives 3.
    for (SceneObject* object : objects)
        if (!object->Get<Decal>())
            count += 1 + (object->Get<WeaponGeneral>() || object->Get<PoolManager>()
                              ? 0
                              : CountObjects(object->Children()));
    return count;
}

struct Run {
    // Sets keep a rule that is broken again and again by the same weapon from being listed twice.
    std::map<std::string, std::set<std::string>> brokenRules;  // rules by weapon
    std::set<std::string> weapons;
    int turns = 0;
    double gameSeconds = 0, processorSeconds = 0;  // only during matches
    double megabytes = 0;
    // Growth per third of the long match: the smaller value of the last two thirds. The first third doesn't
    // count, as caches are still filling.
    int grownObjects = 1'000'000;
    // The million is only a start for std::min. If the long match ends before its 40th turn, it
    // stays and misses the target, so a match that was too short can't pass for one without
    // growth.
    double grownMegabytes = 1'000'000;
    double longestTurn = 0;
};

// PlayMatch drives the frames and notes the weapon in use, while HandleTurnStart, called through
// the observer, judges the turn that has just ended. They share the weapon, the turn count and the
// start time of the turn.
class Endurance {
public:
    Run Play() {
        BeginGame();
        OpenWindow();
        // The observer keeps a pointer to this object, which therefore has to live as long as the
        // game runs.
        Host::AddObserver([this](const std::string& event, const Json& line) {
            if (event == "OnTurnStart") HandleTurnStart(line.at("pendingActions"));
        });
        TutorialManager::Instance()->TurnOffTutorials();

        const std::vector<Ref<Character>> cast = Cast();

        // Both conditions must be met: 200 turns aren't enough while a weapon is still unseen.
        for (std::size_t i = 0; run.turns < TURNS || !AreAllWeaponsUsed(cast); ++i) {
            // Prefer characters with a weapon that wasn't used yet.
            Ref<Character> first = NextCharacter(cast, i), second = NextCharacter(cast, i + 1);
            PlayMatch(first, second, TURNS_OF_A_MATCH);
        }
        // Comes last, when the short matches have already filled many caches and pools.
        PlayMatch(cast.front(), cast.back(), TURNS_OF_A_LONG_MATCH);
        // Read while the game is still open, as closing it could release memory that belongs to
        // the result.
        run.megabytes = Megabytes();
        CloseWindow();
        Host::End();
        return run;
    }

private:
    static Ref<LevelsManager> Levels() { return LevelsManager::Instance(); }

    // Names are compared as ToText gives them, the same form in which RecordWeapon stores them.
    // Somebody without weapons counts as done.
    bool AreWeaponsUsed(const Ref<Character>& one) const {
        for (WeaponType type : one->AvailableWeapons())
            if (!run.weapons.contains(ToText(type))) return false;
        return true;
    }
    bool AreAllWeaponsUsed(const std::vector<Ref<Character>>& cast) const {
        return std::all_of(cast.begin(), cast.end(), [this](const auto& one) { return AreWeaponsUsed(one); });
    }
    Ref<Character> NextCharacter(const std::vector<Ref<Character>>& cast, std::size_t number) const {
        // Even numbers take the first character with an unused weapon, odd ones the second. As a
        // match asks for i and i + 1, it gets both, and they swap sides from match to match. If
        // there are too few, the number picks from the whole cast.
        std::size_t skip = number % 2;
        for (const Ref<Character>& one : cast)
            if (!AreWeaponsUsed(one) && skip-- == 0) return one;
        return cast[number % cast.size()];
    }

    void PlayMatch(const Ref<Character>& first, const Ref<Character>& second, int most) {
        BeginMatch(first, second);
        turnsOfMatch = 0;
        // While this is empty, HandleTurnStart judges nothing, so the time since the last turn of
        // the previous match isn't taken for a turn.
        weapon.clear();
        isLong = most > TURNS_OF_A_MATCH;
        WaitSeconds(2);
        Device::DrawFrame();  // also loads what is needed for drawing

        // Read after the opening wait and the first drawing, so that loading doesn't count as the
        // cost of play.
        const double processor = ProcessorSeconds(), time = Clock::GameTime();
        Ref<Level> match = Levels()->CurrentLevel();
        // The count rises when a turn starts, so with a limit of 5 the match goes on until the
        // sixth turn starts, and the fifth is played out and judged.
        while (match && !match->IsLevelFinished && turnsOfMatch <= most) {
            Host::NextFrame();
            if (Ref<WeaponGeneral> held = match->ActiveWeapon()) RecordWeapon(ToText(held->WeaponType()));
            if (isLong)  // heal all, so that the match goes on
                for (const auto* team :
                     {&match->teams.ActiveCharacters(), &match->teams.InactiveCharacters()})
                    for (const Ref<Character>& one : *team) one->SetHealth(one->MaxHealth());
            // Gives up when no turn has started for 60 s of game time, so that a stuck match can't
            // hold up the whole run.
            if (Clock::GameTime() - turnStart > 2 * LONGEST_TURN) break;
        }
        WaitSeconds(1);  // one second more, to include the end of a match
        run.gameSeconds += Clock::GameTime() - time;
        run.processorSeconds += ProcessorSeconds() - processor;
    }

    void RecordWeapon(const std::string& name) {
        weapon = name;
        run.weapons.insert(name);
    }

    // Runs when the next turn starts, so the time since turnStart is the length of the previous
    // turn, and what is wrong is put down to the weapon seen last.
    void HandleTurnStart(int pendingActions) {
        const double seconds = Clock::GameTime() - turnStart;
        if (!weapon.empty()) {
            if (pendingActions != 0)
                run.brokenRules[weapon].insert(std::to_string(pendingActions) +
                                               " pending actions at the next turn");
            if (seconds > LONGEST_TURN)
                run.brokenRules[weapon].insert("a turn of " + std::to_string(int(seconds)) + " s");
            run.longestTurn = std::max(run.longestTurn, seconds);
        }
        turnStart = Clock::GameTime();
        ++run.turns;
        ++turnsOfMatch;
        if (!isLong) return;
        // Objects that are left behind add up in every third of the match. A pool that fills, or a wound,
        // adds to only one third.
        if (turnsOfMatch % (TURNS_OF_A_LONG_MATCH / 3) != 0) return;
        const int objects = CountObjects(Scene::Roots());
        const double megabytes = Megabytes();
        // Turn 20 only sets the base, and turns 40 and 60 are compared with the count before. With
        // 900, 930 and 931 objects the growth is 30, then 1, and 1 is kept: what grew only once
        // isn't taken for a leak.
        if (turnsOfMatch > TURNS_OF_A_LONG_MATCH / 3) {
            run.grownObjects = std::min(run.grownObjects, objects - objectsBefore);
            run.grownMegabytes = std::min(run.grownMegabytes, megabytes - megabytesBefore);
        }
        objectsBefore = objects;
        megabytesBefore = megabytes;
    }

    Run run;
    std::string weapon;  // of this turn
    int turnsOfMatch = 0, objectsBefore = 0;
    bool isLong = false;
    double turnStart = 0, megabytesBefore = 0;
};

// Runs a program and returns the last line that it prints.
std::string LastLineOf(const std::string& command) {
    std::string line;
    std::FILE* program = popen(command.c_str(), "r");
    // A long line comes in pieces of up to 4095 characters, which are joined until one ends the
    // line; the next piece then starts afresh. The result keeps its line end, and is empty if
    // nothing was printed.
    for (char part[4096]; program && std::fgets(part, sizeof(part), program);)
        line = line.ends_with('\n') ? part : line + part;
    if (program) pclose(program);
    return line;
}

const Json& EnduranceResults() {
    // Being static, this is played once, however many benchmarks ask for it. In a process of its
    // own, the memory that other benchmarks took doesn't count.
    static const Json played = [] {
        // The link is resolved here, since within the command it would name the shell or whatever
        // program reads it.
        Json run = ParseJson(
            LastLineOf("'" + std::filesystem::read_symlink("/proc/self/exe").string() + "' --play"));
        for (const auto& [weapon, rules] : run.at("broken").items())
            for (const std::string rule : rules) std::printf("  %s: %s\n", weapon.c_str(), rule.c_str());
        return run;
    }();
    return played;
}

void ReportEnduranceResult(benchmark::State& state, const char* resultName, double target) {
    // Only the first benchmark to get here waits for the matches; the others find the result
    // ready. Their values come from the JSON, not from the time this loop takes.
    for (auto _ : state) benchmark::DoNotOptimize(EnduranceResults());
    ReportAtMost(state, EnduranceResults().at(resultName), target);
}
BENCHMARK_CAPTURE(ReportEnduranceResult, weapons, "brokenCount", 0)
    ->Name("match_weapons_that_break_a_rule")
    ->Iterations(1);
BENCHMARK_CAPTURE(ReportEnduranceResult, turn, "longestTurn", LONGEST_TURN)
    ->Name("match_longest_turn_seconds")
    ->Iterations(1);
BENCHMARK_CAPTURE(ReportEnduranceResult, objects, "grownObjects", 5)
    ->Name("match_leaked_objects")
    ->Iterations(1);
BENCHMARK_CAPTURE(ReportEnduranceResult, grown, "grownMegabytes", 1)
    ->Name("match_leaked_megabytes")
    ->Iterations(1);
BENCHMARK_CAPTURE(ReportEnduranceResult, megabytes, "megabytes", 140)->Name("match_megabytes")->Iterations(1);
BENCHMARK_CAPTURE(ReportEnduranceResult, speed, "secondsPer200", 1)
    ->Name("match_processor_seconds_per_200_game_seconds")
    ->Iterations(1);

// Seconds from the first frame until a new player can aim: in virtual time, so that other programs don't
// matter.
void FirstAim(benchmark::State& state) {
    // The game is expected in the same folder as the benchmarks.
    const auto program = std::filesystem::read_symlink("/proc/self/exe").parent_path() / "kestrev";
    const std::string command =
        Format("echo until {0} | '{1}' --headless --script - --events /dev/stdout 2>/dev/null | grep {0}",
               "OnCameraReachedPlayerOnTurnStart", program.string());
    // A line without a time counts as infinitely late and so misses the target.
    for (auto _ : state) ReportAtMost(state, ParseJson(LastLineOf(command)).value("time", INFINITE), 1.8);
}
BENCHMARK(FirstAim)->Name("startup_seconds_to_the_first_aim")->Iterations(1);

}  // namespace

void BeginGame() {
    ResetGlobalState();
    Host::Game game;
    game.name = "Kestrev";
    game.start = [] { Scene::Instantiate(Resources::Blueprint("Game")); };
    Host::Begin({"--headless", "--seed", "1"}, game);
    Signals::RestoreDefaults();  // Ctrl+C ends the benchmarks, not only this game
    // Callers ask for the game's managers as soon as this returns, so the game gets some frames to
    // start first.
    WaitSeconds(3);
}

void BeginWorkerGame(int number) {
    BeginGame();
    TutorialManager::Instance()->TurnOffTutorials();
    // BeginGame gives every worker the seed 1, so without a seed of its own each would play the
    // same matches. Worker 0 gets 1, worker 1 gets 2.
    Random().Seed(unsigned(number + 1));
}

void BeginMatch(const Ref<Character>& first, const Ref<Character>& second, GameType type) {
    Ref<GameManager> game = GameManager::Instance();
    Ref<LevelsManager> levels = LevelsManager::Instance();
    // A running match is stopped before the selection changes, and StartGame comes last, when
    // characters and type are set.
    if (levels->CurrentLevel()) game->StopGame();
    StagesManager::Instance()->DeactivateStages();
    levels->FirstSelectedCharacter = first;
    levels->SecondSelectedCharacter = second;
    game->CurrentGameType = type;
    game->StartGame();
}

void BeginStage(int world, int stage, CharacterNameType who) {
    Ref<GameManager> game = GameManager::Instance();
    Ref<StagesManager> campaign = StagesManager::Instance();
    if (LevelsManager::Instance()->CurrentLevel()) game->StopGame();
    campaign->SetWorld(world);
    campaign->SetStage(world, stage);
    // None leaves the choice to the campaign, which is asked only after world and stage are set.
    if (who == CharacterNameType::None) {
        campaign->ResetStageAvailableCharacters();
        who = campaign->FreeCharacter();
    }
    campaign->ChooseCharacter(who, CharacterAccessType::Free);
    campaign->Activate(false);
    game->StartGame();
}

void ClosePopup() {
    // One that is already on its way out isn't told to hide again.
    if (Ref<BaseKestrevPopup> offer = PopupManager::Instance()->ActivePopup())
        if (!offer->IsHiding()) offer->Hide();
}

std::vector<Ref<Character>> Cast() {
    std::vector<Ref<Character>> cast;
    for (CharacterNameType type : AllOf<CharacterNameType>())
        if (Ref<Character> one = LevelsManager::Instance()->ObjectsSpawner()->GetCharacter(type))
            cast.push_back(one);
    return cast;
}

int PlayDuels() {
    const Run run = Endurance().Play();
    // The parent process reads only the last line, so nothing may be printed after this, and the
    // names must match those the benchmarks ask for. The count is of weapons, not of broken rules.
    // For the speed, 3 s of processor time in 900 s of play give 200 * 3 / 900 = 0.67.
    std::cout << WriteJson({{"broken", run.brokenRules},
                            {"brokenCount", run.brokenRules.size()},
                            {"longestTurn", run.longestTurn},
                            {"grownObjects", run.grownObjects},
                            {"grownMegabytes", run.grownMegabytes},
                            {"megabytes", run.megabytes},
                            {"secondsPer200", 200 * run.processorSeconds / run.gameSeconds}})
              << std::endl;
    return 0;
}
