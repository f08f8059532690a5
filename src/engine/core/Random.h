#pragma once
// Random numbers. The rules of the game draw from one generator, so that a seed gives the same match; looks
// (particles, sways, sounds) draw from another, or the frame rate would change the duel.

#include <cstdint>
#include <vector>

class RandomSource {
public:
    explicit RandomSource(std::uint64_t seed) { Seed(seed); }
    void Seed(std::uint64_t seed);
    std::uint64_t Next();
    int Integer(int min, int max);       // in [min, max); min when the range is empty
    float Number(float min, float max);  // both ends included
    float Number() { return Number(0, 1); }
    bool Chance(float probability) { return Number() < probability; }
    template <class List>
    decltype(auto) Element(List& list) {  // of a list that isn't empty
        return list[std::size_t(Integer(0, int(list.size())))];
    }

private:
    std::uint64_t state[2];
};

// Both start from fixed seeds; the host gives them others.
RandomSource& Random();       // for the rules
RandomSource& LooksRandom();  // for what is only seen or heard
