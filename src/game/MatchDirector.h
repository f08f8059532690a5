#pragma once
// Connects a match with the rest of the game: supplies its settings, and shows offers to the player, such as
// a second chance. The match waits until an offer is closed. Without a director, the match uses the defaults
// of its game mode and shows no offers.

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

// Settings of a match. What is left at its default comes from the blueprint.
struct MatchSettings {
    struct Side {
        int count = 0;
        float health = -1;
        std::optional<float> damage;             // replaces the weapons' base damage
        std::string formation;                   // name of the formation; if empty, chosen by count
        Dictionary<AbilityType, int> abilities;  // upgrade levels
    };
    Side sides[2];
    LocationType place{};
    int matchesForFloor = 0;   // matches won, plus matches of two players; the more, the rougher the ground
    bool isCampaign = false;   // if true, the player wins or loses; if false, team 1 or team 2 wins
    bool hasNextDuel = false;  // after a win, the next duel of the stage follows directly
    bool isAimTaught = false;  // tutorial: shows the trajectory of a good shot
    bool isBrutal = false;     // finishing scenes become Brutalities
    // Only for side shows.
    int record = 0;                   // best score so far
    std::vector<WeaponType> weapons;  // of all fighters that the player has unlocked
    bool hasMisteryBox = false;       // a mystery box may appear
};

// How the computer player aims. In the campaign, assets/balance/computer.json says how well.
struct ComputerAim {
    float hitProbability = 1;
    bool triggersWeapon = true;  // uses the second stage of weapons in flight
};

class MatchDirector : public Referable {
public:
    virtual MatchSettings CurrentSettings() { return {}; }
    // The parameter is the number of shots that the computer player has already had. If the result is empty,
    // the fighter's own settings say how well he aims.
    virtual std::optional<ComputerAim> AimOfComputer(int) { return {}; }
    virtual void UseOpponentsAbility() {}  // the computer player uses its next ability, if any is left

    virtual IGameScreen* GameScreen() const { return nullptr; }  // the match's HUD

    // Called before the player's last fighter is finished off. If the player accepts, another match begins.
    virtual Routine OfferResurrection(Level&) { co_return; }
    // Called after the player has missed with the finishing throw. If the player accepts, this sets
    // IsSecondChanceUsed.
    virtual Routine OfferSecondChance(Level&) { co_return; }
    // Called after a weapon has hit the mystery box. If the player accepts, the box opens.
    virtual Routine OfferMisteryBox(Level&) { co_return; }
    // Called after the zombies have eaten the whole team. If the player accepts, it stands up again.
    virtual Routine OfferZombieRevive(Level&) { co_return; }
    virtual Routine CountDown() { co_return; }  // before a side show starts or goes on
    virtual Routine BeforeResult(Level&) { co_return; }
};
