#pragma once
// Endless motions of a drawing's parts: turning sails, beating wings, rocking boats.

#include "engine/core/Class.h"

class Picture;

// The motion of one named part. It rotates continuously, or it swings (rotates) and sways (moves) to both
// sides of its rest position. If it pauses between cycles, it moves to one side only and back.
struct PartMotion {
    RECORD(PartMotion, part, turn, swing, sway, period, rest, phase)
    std::string part;
    float turn = 0;              // degrees per second
    float swing = 0;             // degrees to either side
    Vector2 sway{0};             // units to either side
    float period = 2, rest = 0;  // seconds of a cycle, and of the pause after it
    float phase = 0;             // start position, 0 to 1, as a fraction of cycle plus pause
};

// Sets all these parts to their poses at `time`, in seconds.
void MoveParts(Picture& drawing, const std::vector<PartMotion>& motions, float time);
