// Whether whoever is knocked out falls: of those who were struck in played duels, the share that still stands
// 1.2 seconds later.

#include <cstdio>
#include <map>

#include "Figure.h"
#include "engine/core/Clock.h"
#include "engine/host/Host.h"
#include "game/WeaponType.h"
#include "game/characters/Character.h"
#include "game/match/Level.h"
#include "game/match/LevelsManager.h"
#include "game/weapons/WeaponGeneral.h"
#include "meta/TutorialManager.h"

namespace {

constexpr int FALLS = 2000;
constexpr double LATER = 1.2, LONGEST_MATCH = 120;

class Falls {
public:
    // Percent.
    double Play() {
        BeginGame();
        TutorialManager::Instance()->TurnOffTutorials();
        const std::vector<Ref<Character>> cast = Cast();
        for (std::size_t i = 0; falls < FALLS; i += 2)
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
            if (!match) continue;  // the curtain is still closed
            if (match->IsLevelFinished) return;
            for (const auto* team : {&match->teams.ActiveCharacters(), &match->teams.InactiveCharacters()})
                for (const Ref<Character>& one : *team) Watch(*match, one);
        }
    }

    void Watch(const Level& match, const Ref<Character>& one) {
        if (one->IsFinishHim) return void(struck.erase(one.Get()));  // he is to stand, and so does his scene
        auto fall = struck.find(one.Get());
        if (fall == struck.end()) {
            if (!one->IsInRagdoll()) return;
            Ref<WeaponGeneral> weapon = match.ActiveWeapon();
            struck[one.Get()] = {Clock::GameTime(), weapon ? ToText(weapon->WeaponType()) : "none"};
            return;
        }
        auto& [time, weapon] = fall->second;
        if (time > 0 && one->ForceNotRestore)
            time = Clock::GameTime();  // he is still held, by what spins him
        if (time > 0 && Clock::GameTime() > time + LATER) {
            time = 0;
            ++falls;
            if (IsUpright(*one)) ++standing, ++standingBy[weapon];
        }
        if (time == 0 && !one->IsInRagdoll()) struck.erase(fall);
    }

    // On his feet, neither lying nor on his way through the air.
    static bool IsUpright(const Character& one) {
        constexpr float STEEP = 50, FLYING = 60;
        if (!one.IsInRagdoll() && !one.IsDead()) return false;  // he has got up
        const Vector3 neck = one.HeadRigidBody()->Position(), hips = one.RootRigidBody()->Position();
        return neck.y - hips.y > STEEP * 0.7f && hips.y > STEEP &&
               Length(one.RootRigidBody()->Velocity()) < FLYING;
    }

    struct Fall {
        double time;  // 0: it has been counted
        std::string weapon;
    };
    std::map<Character*, Fall> struck;
    std::map<std::string, int> standingBy;
    int falls = 0, standing = 0;
};

void LeftStanding(benchmark::State& state) {
    for (auto _ : state) Figure(state, Falls().Play(), 0.5);
}
BENCHMARK(LeftStanding)->Name("match_percent_left_standing")->Iterations(1);

}  // namespace
