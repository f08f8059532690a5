#pragma once
// Checks duels while a SimulatedPlayer plays them, and complains if
// - the ribbon, medal, announcer or result page shows the wrong result,
// - the player gets more or fewer coins than the result page shows,
// - a fighter throws in the other team's turn,
// - a weapon hits or explodes after the turn in which it was thrown,
// - a fighter still lies on the ground after his own turn,
// - the winners get no finishing throw, or a finishing scene starts before it,
// - the active fighter is off screen,
// - the numbers above a fighter don't add up to the health that he loses, or a health bar is wrong.

#include <functional>
#include <map>
#include <set>

#include "game/HitRecords.h"
#include "game/match/Level.h"

class BaseKestrevPopup;

class DuelChecker : public Referable {
public:
    explicit DuelChecker(std::function<void(const std::string&)> complain);
    void Watch(const Ref<Level>& running);  // called every frame; null between matches

private:
    void BeginMatch();
    bool IsLastThrowDue() const;  // true as soon as there is a fatality target
    void CheckWinner(bool isLeftWinner);
    void CheckShownResult(bool isLeftWinner);
    void CheckResultPage();
    void CheckPaidCoins(const BaseKestrevPopup* page);  // the result page; null: closed
    void CheckHit(const CharacterBase& victim, const CollisionInfo& hit);
    void CheckThrows();
    void CheckLyingFighters();
    void CheckFighterInView();
    void TrackDamageNumbers();
    void CheckDamageNumbers(int team);

    struct Fighter {
        float health = 0;
        int number = 0;               // damage number above the fighter; 0: none
        int displayed = 0;            // sum of the numbers that have disappeared since the last check
        int lostHealth = 0;           // points that his health bar has lost since then
        int healings = 0;             // how often he was healed between hits since then
        float healthLeft = INFINITE;  // health after the last hit
    };

    std::function<void(const std::string&)> complain;
    Ref<Level> match;
    std::set<const WeaponGeneral*> thrown;
    std::map<const CharacterBase*, Fighter> fighters;
    double lastHealthChange = 0;  // game time of the last change of any fighter's health
    int side = 0, throwsOfTurn = 0;
    bool hasLastThrow = false;
    std::set<const CharacterBase*> lying;  // active fighters who have been lying since the turn began
    double turnBegan = 0;
    bool isUnseen = false;
    std::optional<bool> hasWon;  // the player's result, until the result page shows it
    int coins = 0, coinsOnPage = 0;
    double coinsSince = 0;           // real time of the last change of coinsOnPage
    int promised = 0;                // coins that the page shows after counting up
    std::multiset<int> coinChanges;  // changes of the player's coins since the page opened
};
