#pragma once
// The acting team can use one ability, and has it for that turn. How far each side has improved its own, the
// numbers of the match say. What an ability does to blows and health stands with weapons and fighters.

#include "game/characters/Teams.h"

class Level;
enum class AbilityType : int;

class MatchAbilities {
public:
    explicit MatchAbilities(Level& match) : match(match) {}

    void Activate(AbilityType ability);          // by the acting team
    float PercentOf(AbilityType ability) const;  // its strength in the hands of the acting team, as a factor
    void LetDodgersDuck() const;                 // each physics step

private:
    int LevelOf(AbilityType ability) const;
    int Recruits() const;  // how many join the acting team
    void KeepShare(AbilityType ability, Teams::CharacterList& fighters) const;  // of those it could change
    void LetSomeDodge() const;
    void AimPrecisely() const;
    void Show(AbilityType ability) const;

    Level& match;
};
