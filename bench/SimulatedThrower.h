#pragma once
// Simulates a person who plays one side of the running match: guesses the angle, corrects it after each
// throw, and taps weapons in flight.

#include "game/match/Level.h"
#include "game/weapons/WeaponActivation.h"
#include "game/weapons/WeaponGeneral.h"

struct PlayerSkill {
    const char* name;
    float firstError, errorKept,
        throwError;                  // degrees; errorKept: share of firstError that is left after each throw
    float tapChance, abilityChance;  // to tap a weapon in flight; to use an ability
    float fixedAngle = 0;            // degrees: throws always at this angle and at full pull; 0: aims
};
// Assumptions about players. Correct these first when there are data about real ones.
inline constexpr PlayerSkill PLAYER_SKILLS[] = {{"beginner", 12, 0.6f, 5, 0.3f, 0.2f},
                                                {"average", 8, 0.45f, 3, 0.6f, 0.35f},
                                                {"good", 5, 0.3f, 1.5f, 0.85f, 0.5f}};

// Finds the best moment to tap a weapon in flight, by the rules that weapons have for the computer player.
class TapMoment {
public:
    void Forget() { weapon = nullptr; }  // called for each new throw
    bool HasCome(Level& match);          // called every frame

private:
    Ref<WeaponGeneral> weapon;
    std::vector<Ref<AutoActivation>> tapRules;
};

class SimulatedThrower : public Referable {
public:
    SimulatedThrower();
    void BeginDuel(const PlayerSkill& skill, int side);
    bool Update(Level& match);  // called every frame; true if a weapon was thrown

private:
    void Aim(Level& match, const Character& shooter, const Character& target);
    void UseAbility(Level& match) const;

    PlayerSkill playerSkill{};
    int side = 1;
    double mayAimSince = 0;  // game time; 0: can't aim now
    float error = 0;         // degrees by which the player misjudges the angle
    bool isPulling = false, isTapping = false;
    TapMoment moment;
};
