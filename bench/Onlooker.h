#pragma once
// Somebody who looks on closely while others play, and holds one thing against another. He complains when
// - a duel is told otherwise than it has ended: by ribbon, medal, announcer, or the page that follows,
// - that page pays something else than it tells,
// - somebody throws in the others' turn,
// - a blow or a blast comes after the turn in which it was thrown,
// - somebody lies on when his own turn is over,
// - the winners have no last throw, or somebody is finished off before it,
// - whoever acts isn't in the picture,
// - the numbers over a fighter don't sum up to what he loses, or a bar tells something else.

#include <functional>
#include <map>
#include <set>

#include "game/HitRecords.h"
#include "game/match/Level.h"

class BaseKestrevPopup;

class Onlooker : public Referable {
public:
    explicit Onlooker(std::function<void(const std::string&)> complain);
    void Watch(const Ref<Level>& running);  // each frame; none between two matches

private:
    void BeginMatch();
    bool IsLastThrowDue() const;  // the last one of a side waits for it, or has had it
    void Decide(bool isLeftWinner);
    void CompareEnd(bool isLeftWinner);
    void ComparePage();
    void CompareCoins(const BaseKestrevPopup* page);  // the result page; none: it has gone
    void Strike(const CharacterBase& victim, const CollisionInfo& blow);
    void WatchThrows();
    void WatchFallen();
    void WatchPicture();
    void WatchNumbers();
    void CompareNumbers(int team);

    struct Fighter {
        float health = 0;
        int number = 0;         // that hangs over him; 0: none
        int told = 0;           // by those that have gone, since all was calm
        int lost = 0;           // from his bar, since then
        int healings = 0;       // between those wounds
        float left = INFINITE;  // by the last of them
    };

    std::function<void(const std::string&)> complain;
    Ref<Level> match;
    std::set<const WeaponGeneral*> thrown;
    std::map<const CharacterBase*, Fighter> fighters;
    double lastNews = 0;  // of anybody's health, in game seconds
    int side = 0, throwsOfTurn = 0;
    bool hasLastThrow = false;
    std::set<const CharacterBase*> lying;  // of the acting side, since its turn began
    double turnBegan = 0;
    bool isUnseen = false;
    std::optional<bool> hasWon;  // the player, whose result page is still to come
    int coins = 0, coinsOnPage = 0;
    double coinsSince = 0;      // on the page, in real seconds
    int promised = 0;           // by the page, once it has counted them
    std::multiset<int> gained;  // since it opened
};
