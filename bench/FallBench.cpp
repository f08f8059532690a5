// Checks that fighters who are knocked down really fall: measures how many of them still stand 1.2 seconds
// after the hit.

#include <cstdio>
#include <map>

#include "Benchmarks.h"
#include "engine/core/Clock.h"
#include "engine/host/Host.h"
#include "game/WeaponType.h"
#include "game/characters/Character.h"
#include "game/match/Level.h"
#include "game/match/LevelsManager.h"
#include "game/weapons/WeaponGeneral.h"
#include "meta/TutorialManager.h"

namespace {

constexpr int FALL_COUNT = 2000;
constexpr double CHECK_DELAY = 1.2, LONGEST_MATCH = 120;

class Falls {
public:
    // Returns the percentage of fighters who were left standing.
    double Play() {
        BeginGame();
        TutorialManager::Instance()->TurnOffTutorials();
        const std::vector<Ref<Character>> cast = Cast();
        for (std::size_t i = 0; falls < FALL_COUNT; i += 2)
            PlayMatch(cast[i % cast.size()], cast[(i + 1) % cast.size()]);
        Host::End();
        for (const auto& [weapon, count] : standingBy)
            std::printf("  %s: %d left standing\n", weapon.c_str(), count);
        return 100.0 * standing / falls;
    }

private:
    static Ref<LevelsManager> Levels() { return LevelsManager::Instance(); }

    void PlayMatch(const Ref<Character>& first, const Ref<Character>& second) {
        BeginMatch(first, second);
        struck.clear();
        for (const double end = Clock::GameTime() + LONGEST_MATCH; Clock::GameTime() < end;) {
            if (!Host::NextFrame()) return;
            Ref<Level> match = Levels()->CurrentLevel();
            if (!match) continue;  // no match exists during the screen transition
            if (match->IsLevelFinished) return;
            for (const auto* team : {&match->teams.ActiveCharacters(), &match->teams.InactiveCharacters()})
                for (const Ref<Character>& one : *team) Watch(*match, one);
        }
    }

    void Watch(const Level& match, const Ref<Character>& one) {
        if (one->IsFinishHim) return void(struck.erase(one.Get()));  // the fatality target has to stand
        auto fall = struck.find(one.Get());
        if (fall == struck.end()) {
            if (!one->IsInRagdoll()) return;
            Ref<WeaponGeneral> weapon = match.ActiveWeapon();
            struck[one.Get()] = {Clock::GameTime(), weapon ? ToText(weapon->WeaponType()) : "none"};
            return;
        }
        auto& [time, weapon] = fall->second;
        if (time > 0 && one->ForceNotRestore)
            time = Clock::GameTime();  // a weapon or a finishing scene still holds him
        if (time > 0 && Clock::GameTime() > time + CHECK_DELAY) {
            time = 0;
            ++falls;
            if (IsUpright(*one)) ++standing, ++standingBy[weapon];
        }
        if (time == 0 && !one->IsInRagdoll()) struck.erase(fall);
    }

    // True if a fighter who was knocked down neither lies nor flies.
    static bool IsUpright(const Character& one) {
        constexpr float UPRIGHT_HEIGHT = 50, FLYING_SPEED = 60;
        if (!one.IsInRagdoll() && !one.IsDead()) return false;  // he has got up
        const Vector3 neck = one.HeadRigidBody()->Position(), hips = one.RootRigidBody()->Position();
        return neck.y - hips.y > UPRIGHT_HEIGHT * 0.7f && hips.y > UPRIGHT_HEIGHT &&
               Length(one.RootRigidBody()->Velocity()) < FLYING_SPEED;
    }

    struct Fall {
        double time;  // game time of the hit; 0: already counted
        std::string weapon;
    };
    std::map<Character*, Fall> struck;
    std::map<std::string, int> standingBy;
    int falls = 0, standing = 0;
};

void LeftStanding(benchmark::State& state) {
    for (auto _ : state) ReportAtMost(state, Falls().Play(), 0.5);
}
BENCHMARK(LeftStanding)->Name("match_percent_of_falls_that_end_upright")->Iterations(1);

}  // namespace
