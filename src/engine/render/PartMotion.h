#pragma once
// What moves by itself within a drawing: sails turn, wings beat, boats rock.

#include "engine/core/Class.h"

class Picture;

// One named part. It turns all the time, or swings and sways to and fro about where it rests. With a pause
// between its rounds it only goes out and back.
struct PartMotion {
    RECORD(PartMotion, part, turn, swing, sway, period, rest, phase)
    std::string part;
    float turn = 0;              // degrees a second
    float swing = 0;             // degrees to either side
    Vector2 sway{0};             // units to either side
    float period = 2, rest = 0;  // seconds of a round, and of the pause after it
    float phase = 0;             // share of both
};

// Puts all of them where they are at that time.
void MoveParts(Picture& drawing, const std::vector<PartMotion>& motions, float time);
