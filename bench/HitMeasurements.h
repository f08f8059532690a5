#pragma once
// Measures how hits look: whether a fighter who was hit lands on the ground and gets up completely, and how
// long nothing moves on screen.

#include <map>
#include <string>

#include "game/match/Level.h"

class HitMeasurements {
public:
    void Watch(Level& match, bool isSomebodyAiming);  // called every frame
    void Print() const;                               // prints what went wrong, by weapon

    int falls = 0, neverLanded = 0;
    int getUps = 0, interruptedGetUps = 0;
    double longestStill = 0;  // seconds

private:
    static constexpr double FRAME = 1.0 / 60;
    struct Body {
        bool hasLanded = false;  // his trunk has touched the ground
        std::string struckBy;    // weapon; empty while the fighter stands
        bool isGettingUp = false;
        float getUpSeconds = 0;  // position in the get-up animation
        Vector3 place{0};
    };
    void MeasureFall(Level& match, const Ref<Character>& one);
    void MeasureStillness(Level& match);

    Ref<Level> last;
    std::map<const Character*, Body> bodies;
    std::map<std::string, int> neverLandedBy, interruptedGetUpsBy, longStillsBy;
    double stillSeconds = 0, lastCameraState = 0;
};
