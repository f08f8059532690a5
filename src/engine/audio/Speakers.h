#pragma once
// Real sound through OpenAL, from a thread of its own: opening the device, decoding and streaming never hold
// up a frame. It is told what should be heard now, and makes it so.

#include <cstdint>
#include <string>
#include <vector>

struct Voice {
    std::uint64_t run = 0;  // another number: it starts anew at its position
    std::string file;
    double position = 0;  // seconds
    float volume = 1, pitch = 1;
    bool loop = false;
    float pan = 0;  // from -1, left, to 1
};

namespace Speakers {
void Start();
// What is no longer named falls silent, but a sound that is just about to end plays out: the hardware is
// always a little behind.
void Play(std::vector<Voice> voices);
void UnloadUnused();  // decoded sounds that nobody hears now; they are decoded anew when somebody does
void Stop();
}  // namespace Speakers
