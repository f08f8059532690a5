#pragma once
// Somebody who looks on closely while others play, and holds one thing against another. He complains when
// - a duel is told otherwise than it has ended: by its ribbon, its medal, or the page that follows,
// - somebody throws in the others' turn,
// - a blow or a blast strikes somebody in his own turn, or before anybody has thrown,
// - whoever acts isn't in the picture,
// - the numbers over a team don't sum up to what its bar falls by.

#include <functional>
#include <map>
#include <set>

#include "game/HitRecords.h"
#include "game/match/Level.h"

class Onlooker : public Referable {
public:
    explicit Onlooker(std::function<void(const std::string&)> complain);
    void Watch(const Ref<Level>& running);  // each frame; none between two matches

private:
    void BeginMatch();
    void Decide(bool isLeftWinner);
    void CompareEnd(bool isLeftWinner);
    void ComparePage();
    void Strike(const CharacterBase& victim, const CollisionInfo& blow);
    void WatchThrows();
    void WatchPicture();
    void WatchNumbers();
    void CompareNumbers(int team);

    struct Fighter {
        int points = 0;         // of health
        int number = 0;         // that hangs over him; 0: none
        int had = 0, lost = 0;  // points, since all was calm: with what tricks have given; by the numbers
        int gifts = 0;          // by tricks, since then
    };

    std::function<void(const std::string&)> complain;
    Ref<Level> match;
    std::set<const WeaponGeneral*> thrown;
    std::map<const CharacterBase*, Fighter> fighters;
    double lastNews = 0;  // of anybody's health, in game seconds
    int side = 0, throwsOfTurn = 0;
    double turnBegan = 0;
    bool isUnseen = false;
    std::optional<bool> hasWon;  // the player, whose result page is still to come
};
