#pragma once
// Somebody who plays a side of the running match in a person's stead: he guesses, learns from each throw, and
// taps in flight.

#include "game/match/Level.h"
#include "game/weapons/WeaponActivation.h"
#include "game/weapons/WeaponGeneral.h"

struct Person {
    const char* name;
    float guess, keeps,
        hand;            // errors in degrees: of the first guess, what each throw leaves of it, of the hand
    float taps, tricks;  // how often he uses what he may
    float always = 0;    // degrees: he throws at full pull in every turn, and never looks; 0: he aims
};
// What is assumed of people: correct that first when real players are known.
inline constexpr Person PEOPLE[] = {{"beginner", 12, 0.6f, 5, 0.3f, 0.2f},
                                    {"average", 8, 0.45f, 3, 0.6f, 0.35f},
                                    {"good", 5, 0.3f, 1.5f, 0.85f, 0.5f}};

// When a tap does most: each weapon says it for the computer.
class TapMoment {
public:
    void Forget() { weapon = nullptr; }  // the last throw
    bool HasCome(Level& match);          // each frame

private:
    Ref<WeaponGeneral> weapon;
    std::vector<Ref<AutoActivation>> signs;
};

class Thrower : public Referable {
public:
    Thrower();
    void BeginDuel(const Person& who, int side);
    bool Act(Level& match);  // each frame: whether he has just let go

private:
    void Aim(Level& match, const Character& shooter, const Character& target);
    void UseTrick(Level& match) const;

    Person person{};
    int side = 1;
    double mayAimSince = 0;  // 0: not now
    float error = 0;         // of what he thinks the right angle to be
    bool isPulling = false, isTapping = false;
    TapMoment moment;
};
