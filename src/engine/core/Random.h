#pragma once
// Random numbers. Gameplay has its own generator, so that a seed always gives the same match. Cosmetic
// effects (particles, sounds) use a second one: how many numbers they take depends on the frame rate.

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
    decltype(auto) Element(List& list) {  // the list must not be empty
        return list[std::size_t(Integer(0, int(list.size())))];
    }

private:
    std::uint64_t state[2];
};

// Both generators start with fixed seeds; the host sets new ones.
RandomSource& Random();          // for gameplay
RandomSource& CosmeticRandom();  // for effects that are only seen or heard
