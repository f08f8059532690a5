#pragma once
// The abilities of the active team, which can use one per turn. MatchSettings has the level of each. What
// abilities do to damage and health is part of the weapons' and fighters' code.

#include "game/characters/Teams.h"

class Level;
enum class AbilityType : int;

class MatchAbilities {
public:
    explicit MatchAbilities(Level& match) : match(match) {}

    void Activate(AbilityType ability);           // for the active team
    float StrengthOf(AbilityType ability) const;  // its strength for the active team, as a factor
    void LetDodgersDuck() const;                  // each physics step

private:
    int LevelOf(AbilityType ability) const;
    int RecruitCount() const;  // how many join the active team
    // Shortens the list to the number of fighters that the ability affects.
    void KeepAffected(AbilityType ability, Teams::CharacterList& fighters) const;
    void EnableDodging() const;
    void AimPrecisely() const;
    void Show(AbilityType ability) const;

    Level& match;
};
