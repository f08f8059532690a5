#pragma once
// Plays sounds through OpenAL, on a thread of its own: opening the device, decoding and streaming never delay
// a frame.

#include <cstdint>
#include <string>
#include <vector>

struct Voice {
    std::uint64_t run = 0;  // a new number restarts the sound at `position`
    std::string file;
    double position = 0;  // seconds
    float volume = 1, pitch = 1;
    bool loop = false;
    float pan = 0;  // -1 (left) to 1 (right)
};

namespace Speakers {
void Start();
// Sets all sounds that should be heard now; others stop. But a sound that is about to end plays to its end,
// as the hardware is always a little late.
void Play(std::vector<Voice> voices);
void UnloadUnused();  // frees decoded sounds that aren't playing; they are decoded again when needed
void Stop();
}  // namespace Speakers
