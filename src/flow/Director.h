#pragma once
// Connects a match with the rest of the game: provides its settings, from the campaign or as the player has
// chosen them, and shows offers, ads and the countdown while the match waits.

#include "game/MatchDirector.h"

class Director : public MatchDirector {
public:
    MatchSettings CurrentSettings() override;
    std::optional<ComputerAim> AimOfComputer(int shotsBefore) override;
    void UseOpponentsAbility() override;
    IGameScreen* GameScreen() const override;
    Routine OfferResurrection(Level& match) override;
    Routine OfferSecondChance(Level& match) override;
    Routine OfferMisteryBox(Level& match) override;
    Routine OfferZombieRevive(Level& match) override;
    Routine CountDown() override;
    Routine BeforeResult(Level& match) override;
};
