// Plays stages of the campaign with fairly good aim, and measures what the player sees while aiming, how hits
// look, how long the player waits, and whether the finishing throw hits.

#include <algorithm>
#include <cstdio>
#include <filesystem>
#include <map>

#include "Benchmarks.h"
#include "HitMeasurements.h"
#include "engine/core/Clock.h"
#include "engine/core/Json.h"
#include "engine/core/Random.h"
#include "engine/host/Files.h"
#include "engine/host/Host.h"
#include "engine/render/Renderer.h"
#include "game/characters/Character.h"
#include "game/fatalities/FatalityManager.h"
#include "game/match/ArrowDragger.h"
#include "game/match/LevelsManager.h"
#include "game/match/ObjectsSpawner.h"
#include "game/modes/Duels.h"
#include "meta/StatisticsManager.h"
#include "meta/TutorialManager.h"

namespace {

// A minimum that Play tests only between stages. A stage with several duels goes on after the
// 160th.
constexpr int DUELS = 160;
// PULL_SECONDS is compared with game time, LONGEST_DUEL with real time. The latter limits a whole
// call of PlayStage, however many duels the stage has.
constexpr double PULL_SECONDS = 1, LONGEST_DUEL = 400;  // seconds

// Works on a copy, because nth_element reorders the list. For an even count, the result is the
// upper of the two middle values: 1, 2, 3, 4 give 3.
double Median(std::vector<double> values) {
    if (values.empty()) return 1000;
    std::nth_element(values.begin(), values.begin() + long(values.size() / 2), values.end());
    return values[values.size() / 2];
}

struct Throws {
    int all = 0, hits = 0;
    // 6 hits in 8 throws give 25. Without any throws the result is 100, which also avoids a
    // division by zero.
    double MissedPercent() const { return all ? 100.0 - 100.0 * hits / all : 100; }
};

struct DuelMeasurements {
    int duels = 0, opponents = 0,
        opponentsOffScreen = 0;              // counted when a weapon is thrown
    Throws ordinaryThrows, finishingThrows;  // of both sides
    std::vector<double> untilNextAim, untilNextDuel;
    std::vector<double> heights;  // of fighters while a team aims, in percent of the screen's height
    HitMeasurements hitMeasurements;
};

// The event handlers only note that something was hit or that a turn has begun. Watch and
// CountThrow turn these notes into measurements, frame by frame.
class Campaign : public Referable {
public:
    DuelMeasurements Play() {
        BeginGame();
        TutorialManager::Instance()->TurnOffTutorials();
        CharacterBase::OnHurt.Connect(this, [this](CharacterBase*, float) { hasHit = true; });
        FatalityManager::OnFatalityStart.Connect(this, [this] { hasHit = true; });
        Level::OnCameraReachedPlayerOnTurnStart.Connect(this, [this] { HandleTurnStart(); });
        const auto& cast = AllOf<CharacterNameType>();
        // The world changes with every i, the stage with every second one: 0 and 1 give worlds 1
        // and 2 at stage 0, 2 and 3 give worlds 3 and 4 at stage 1. After 70 values, each pair has
        // come up once. Unavailable characters use up a value of i, but no duel.
        for (int i = 0; measured.duels < DUELS; ++i) {
            const CharacterNameType who = cast[std::size_t(i * 7) % cast.size()];
            if (Levels()->ObjectsSpawner()->IsCharacterAvailable(who)) PlayStage(1 + i % 10, i / 2 % 7, who);
        }
        Host::End();
        measured.hitMeasurements.Print();
        return measured;
    }

private:
    static Ref<LevelsManager> Levels() { return LevelsManager::Instance(); }

    void PlayStage(int world, int stage, CharacterNameType who) {
        BeginStage(world, stage, who);
        // Times left over from the previous stage would make the first turn start look like the
        // end of a wait.
        releaseTime = fallTime = aimSince = 0;
        isDuelOver = isPulling = false;
        match = nullptr;
        for (const double end = Clock::RealTime() + LONGEST_DUEL; Clock::RealTime() < end;) {
            if (!Host::NextFrame()) return;
            ClosePopup();
            Ref<Level> now = Levels()->CurrentLevel();
            if (!now) continue;  // no match exists during the screen transition
            // Each duel of a stage has its own Level, whose shot counters are compared with shots,
            // so shots starts again at 0.
            if (now != match) {
                match = now;
                shots = 0;
                ++measured.duels;
            }
            // After a victory with another duel ahead, the loop goes on, so that the wait until
            // that duel can be measured.
            if (match->IsLevelFinished && !match->CurrentSettings().hasNextDuel) break;
            if (match->IsLevelFinished && !match->IsFirstTeamWin) break;
            Watch();
        }
        // A throw is normally counted when the next one follows. The last throw of the stage has
        // no successor.
        CountThrow();
    }

    void HandleTurnStart() {
        const double now = Clock::GameTime();
        // The first turn after a finished duel measures the wait since the last fall: a fall at 50
        // s and a turn at 58 s give 8. Other turns measure the wait since the release, except in
        // the finishing phase.
        if (std::exchange(isDuelOver, false) && fallTime > 0)
            measured.untilNextDuel.push_back(now - fallTime);
        else if (releaseTime > 0 && !match->teams.IsAnyFinishHim())
            measured.untilNextAim.push_back(now - releaseTime);
        // Cleared so that a release is measured once at most, even if the next turn passes without
        // one by Watch.
        releaseTime = 0;
        aimSince = now;
    }

    void Watch() {
        const double now = Clock::GameTime();
        measured.hitMeasurements.Watch(*match, aimSince > 0);
        // fallTime is the moment at which the main battle ended. While the battle runs, it is held
        // at 0. Once isDuelOver is set, it survives the change to the next Level, until
        // HandleTurnStart has used it.
        if (match->IsLevelFinished)
            isDuelOver = true;
        else if (!isDuelOver && !match->IsMainBattleFinished())
            fallTime = 0;
        else if (fallTime == 0)
            fallTime = now;

        if (aimSince > 0 && match->teams.ActiveCharacter() &&
            match->teams.ActiveCharacter()->IsReadyToAim()) {
            // isPulling lets Aim run once per turn. The pull is timed from the start of the turn,
            // not from here, so a fighter who gets ready later than 1 s into it aims and releases
            // in the same call.
            if (!std::exchange(isPulling, true))
                ComputerShot::Aim(*match, Random().Number(0.5f, 1.f), true, AimType::AimByAngle);
            if (now > aimSince + PULL_SECONDS) {
                match->ReleaseWeapon();
                releaseTime = now;
                aimSince = 0;
                isPulling = false;
            }
        }
        // Throws are recognised by the counters of both teams, so those that the opponent makes
        // are measured, too.
        const int shotsNow = match->FirstTeamShotsCount + match->SecondTeamShotsCount;
        if (shotsNow != shots) {
            shots = shotsNow;
            // Must come before the flags are overwritten: until now, hasHit and isFinishingThrow
            // describe the previous throw.
            CountThrow();
            isThrown = true;
            hasHit = false;
            // Recorded at the throw, because CountThrow runs much later, when the state of the
            // teams may have changed.
            isFinishingThrow = match->teams.IsFatalityExecutingReady();
            measured.opponents += opponents;
            measured.opponentsOffScreen += opponentsOffScreen;
            if (match->teams.ActiveCharacters().size() > 1 && !isFinishingThrow)
                measured.heights.push_back(height);
        }
        // What counts is the view just before a throw, so these values are kept until the next frame.
        constexpr double FIGHTER_HEIGHT = 200;
        // OrthographicSize is half the visible height. With a size of 500, a fighter fills 100 *
        // 200 / 1000 = 20 percent.
        height = 100 * FIGHTER_HEIGHT / (2 * Camera::Main()->OrthographicSize());
        opponents = opponentsOffScreen = 0;
        for (const Ref<Character>& one : match->teams.AliveInactiveCharacters()) {
            const Vector3 at = Camera::Main()->WorldToScreen(one->BodyTransform()->Position());
            ++opponents;
            // Only the horizontal position counts. A fighter above or below the screen isn't
            // included.
            opponentsOffScreen += at.x < 0 || at.x > Host::ScreenSize().x;
        }
    }

    // Clears isThrown, so a throw is counted once, although both Watch and PlayStage call this.
    void CountThrow() {
        if (!std::exchange(isThrown, false)) return;
        Throws& kind = isFinishingThrow ? measured.finishingThrows : measured.ordinaryThrows;
        ++kind.all;
        kind.hits += hasHit;
    }

    DuelMeasurements measured;
    Ref<Level> match;
    double aimSince = 0, releaseTime = 0, fallTime = 0;  // game time; 0: hasn't happened yet
    double height = 0;
    int shots = 0, opponents = 0, opponentsOffScreen = 0;
    bool isPulling = false, isThrown = false, isFinishingThrow = false, hasHit = false, isDuelOver = false;
};

// The first benchmark that asks plays all the duels, the others read the stored result. The order
// of the benchmarks therefore doesn't affect the figures.
const DuelMeasurements& Duels() {
    static const DuelMeasurements measured = Campaign().Play();
    return measured;
}

void OpponentsOffScreen(benchmark::State& state) {
    for (auto _ : state)
        ReportAtMost(state, 100.0 * Duels().opponentsOffScreen / std::max(1, Duels().opponents), 5);
}
BENCHMARK(OpponentsOffScreen)->Name("duel_percent_of_opponents_off_screen")->Iterations(1);

void Heights(benchmark::State& state) {
    for (auto _ : state) ReportAtLeast(state, Median(Duels().heights), 18);
}
BENCHMARK(Heights)->Name("duel_fighter_height_in_percent_of_the_screen")->Iterations(1);

void NeverLanded(benchmark::State& state) {
    for (auto _ : state)
        ReportAtMost(state,
                     100.0 * Duels().hitMeasurements.neverLanded / std::max(1, Duels().hitMeasurements.falls),
                     2);
}
BENCHMARK(NeverLanded)->Name("duel_percent_of_falls_that_never_land")->Iterations(1);

void InterruptedGetUps(benchmark::State& state) {
    for (auto _ : state)
        ReportAtMost(
            state,
            100.0 * Duels().hitMeasurements.interruptedGetUps / std::max(1, Duels().hitMeasurements.getUps),
            0);
}
BENCHMARK(InterruptedGetUps)->Name("duel_percent_of_get_ups_that_are_interrupted")->Iterations(1);

void LongestStill(benchmark::State& state) {
    for (auto _ : state) ReportAtMost(state, Duels().hitMeasurements.longestStill, 1);
}
BENCHMARK(LongestStill)->Name("duel_longest_seconds_in_which_nothing_moves")->Iterations(1);

// Returns how many weapons share the most common trail effect. The fewer, the better the player recognises a
// weapon in flight, even without sound.
int MostWithOneTrail() {
    std::map<std::string, int> weapons;
    for (const auto& file : std::filesystem::directory_iterator("assets/blueprints/weapons")) {
        // A file that can't be read becomes an empty object. It has no components, so it isn't
        // counted as a weapon.
        const Json blueprint = ParseJson(Files::Read(file.path().string()).value_or("{}"));
        std::string trail;
        bool isThrown = false;
        for (const Json& part : blueprint.value("components", Json::array())) {
            isThrown |= part.contains("launchType");
            // Passing the present value as the default keeps it when a component names no effect.
            // If several name one, the last wins.
            trail = part.value("trailEffect", trail);
        }
        if (isThrown) ++weapons[trail];
    }
    int most = 0;
    for (const auto& [trail, count] : weapons) most = std::max(most, count);
    return most;
}
void Trails(benchmark::State& state) {
    for (auto _ : state) ReportAtMost(state, MostWithOneTrail(), 8);
}
BENCHMARK(Trails)->Name("weapons_with_the_same_trail_effect")->Iterations(1);

void NextAim(benchmark::State& state) {
    for (auto _ : state) ReportAtMost(state, Median(Duels().untilNextAim), 6);
}
BENCHMARK(NextAim)->Name("duel_seconds_from_a_throw_to_the_next_aim")->Iterations(1);

void NextDuel(benchmark::State& state) {
    for (auto _ : state) ReportAtMost(state, Median(Duels().untilNextDuel), 10);
}
BENCHMARK(NextDuel)->Name("duel_seconds_from_the_last_fall_to_the_next_duel")->Iterations(1);

void MissedFinishingThrows(benchmark::State& state) {
    constexpr double CHANCE = 5;  // percent; finishing throws are few, so chance matters
    // The limit depends on the same run: if 30 percent of the ordinary throws miss, up to 35
    // percent of the finishing throws may.
    for (auto _ : state)
        ReportAtMost(state, Duels().finishingThrows.MissedPercent(),
                     Duels().ordinaryThrows.MissedPercent() + CHANCE);
}
BENCHMARK(MissedFinishingThrows)->Name("duel_percent_of_finishing_throws_that_miss")->Iterations(1);

}  // namespace
