#include "engine/core/Random.h"

#include <bit>

void RandomSource::Seed(std::uint64_t seed) {
    for (std::uint64_t& part : state) {  // splitmix64: similar seeds give different states, never all zeros
        seed += 0x9E3779B97F4A7C15;
        std::uint64_t z = seed;
        z = (z ^ z >> 30) * 0xBF58476D1CE4E5B9;
        z = (z ^ z >> 27) * 0x94D049BB133111EB;
        part = z ^ z >> 31;
    }
}

std::uint64_t RandomSource::Next() {  // xoroshiro128++
    auto [a, b] = state;
    std::uint64_t result = std::rotl(a + b, 17) + a;
    b ^= a;
    state[0] = std::rotl(a, 49) ^ b ^ b << 21;
    state[1] = std::rotl(b, 28);
    return result;
}

int RandomSource::Integer(int min, int max) {
    if (max <= min) return min;
    std::uint64_t range = std::uint64_t(std::int64_t(max) - min);
    // Lemire's method: multiplies 32 random bits by the range and takes the upper half. Redraws the few
    // products that would make some results more likely than others.
    std::uint64_t unfair = (std::uint64_t(1) << 32) % range;
    std::uint64_t product;
    do product = (Next() >> 32) * range;
    while (std::uint32_t(product) < unfair);
    return int(min + std::int64_t(product >> 32));
}

float RandomSource::Number(float min, float max) {
    constexpr std::uint64_t STEPS = (1 << 24) - 1;
    float part = float(Next() >> 40) / float(STEPS);
    return part == 1 ? max : min + (max - min) * part;
}

RandomSource& Random() {
    static RandomSource source(1);
    return source;
}

RandomSource& CosmeticRandom() {
    static RandomSource source(2);
    return source;
}
