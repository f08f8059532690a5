#pragma once
// Who directs the evening: says what a match is to be, and answers where it can't decide alone. The match
// waits for each answer. Without a director it is a duel for its own sake.

#include <optional>
#include <string>

#include "engine/core/Dictionary.h"
#include "engine/core/Ref.h"
#include "engine/core/Routine.h"

class IGameScreen;
class Level;
enum class AbilityType : int;
enum class LocationType : int;
enum class WeaponType : int;

// What a match is to be. What isn't said is as its kind has it.
struct MatchNumbers {
    struct Side {
        int count = 0;
        float health = -1;
        std::optional<float> damage;             // of each hit
        std::string formation;                   // by name; else one for so many
        Dictionary<AbilityType, int> abilities;  // how far each is improved
    };
    Side sides[2];
    LocationType place{};
    int experience = 0;         // matches that the player has won: the ground grows rougher with them
    bool isPlayersOwn = false;  // the result is the player's, not that of two who are equal
    bool leadsOn = false;       // whoever wins goes straight on to the next duel
    bool isAimTaught = false;   // the path of a good shot is shown
    bool isBrutal = false;      // whoever is finished off pays for it twice
    // Of a show for points.
    int record = 0;                   // the best so far
    std::vector<WeaponType> weapons;  // that the player's cast has
    bool hasMisteryBox = false;       // one may turn up
};

// How the computer is to shoot. In the campaign assets/numbers/computer.json says how well.
struct ComputerAim {
    float hitProbability = 1;
    bool triggersWeapon = true;  // in flight
};

class MatchDirector : public Referable {
public:
    virtual MatchNumbers Numbers() { return {}; }
    // For the first shot, the second …; none: as well as the fighter can.
    virtual std::optional<ComputerAim> AimOfComputer(int) { return {}; }
    virtual void UseOpponentsAbility() {}  // the next one, if he has any left

    virtual IGameScreen* GameScreen() const { return nullptr; }  // what displays the match

    // The player's last one is about to be finished off. Whoever takes the offer begins another match.
    virtual Routine OfferResurrection(Level&) { co_return; }
    // The player's finishing shot has missed. Taken, it sets IsSecondChanceUsed.
    virtual Routine OfferSecondChance(Level&) { co_return; }
    // A box that somebody has struck. Taken, it opens.
    virtual Routine OfferMisteryBox(Level&) { co_return; }
    // Zombies have eaten everybody. Taken, the team stands up again.
    virtual Routine OfferRevival(Level&) { co_return; }
    virtual Routine CountDown() { co_return; }  // to the start of a show, or back into it
    virtual Routine BeforeResult(Level&) { co_return; }
};
