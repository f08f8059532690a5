#pragma once
// What a blow looks like, seen from outside: whether whoever is struck comes down on his trunk and is hauled
// up by his threads, and how long the picture stands still.

#include <map>
#include <string>

#include "game/match/Level.h"

class Blows {
public:
    void Watch(Level& match, bool isSomebodyAiming);  // each frame
    void Print() const;                               // with which weapons it goes wrong

    int falls = 0, neverLanded = 0;
    int rises = 0, cutOff = 0;
    double longestStill = 0;  // seconds

private:
    static constexpr double FRAME = 1.0 / 60;
    struct Body {
        bool isDown = false;   // his trunk has touched the ground
        std::string struckBy;  // empty while he stands
        bool isRising = false;
        float risen = 0;  // seconds of that
        Vector3 place{0};
    };
    void WatchBody(Level& match, const Ref<Character>& one);
    void WatchPicture(Level& match);

    Ref<Level> last;
    std::map<const Character*, Body> bodies;
    std::map<std::string, int> hoveringBy, cutOffBy, stillBy;
    double still = 0, camera = 0;
};
