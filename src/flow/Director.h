#pragma once
// Answers what a match asks of the evening: the campaign's numbers, or those of a duel for its own sake; and
// what is offered to the player in the middle of it.

#include "game/MatchDirector.h"

class Director : public MatchDirector {
public:
    MatchNumbers Numbers() override;
    std::optional<ComputerAim> AimOfComputer(int shotsBefore) override;
    void UseOpponentsAbility() override;
    IGameScreen* GameScreen() const override;
    Routine OfferResurrection(Level& match) override;
    Routine OfferSecondChance(Level& match) override;
    Routine OfferMisteryBox(Level& match) override;
    Routine OfferRevival(Level& match) override;
    Routine CountDown() override;
    Routine BeforeResult(Level& match) override;
};
