#include "engine/core/Random.h"

#include <cmath>

namespace engine {

Random& Random::Shared() {
    static Random random;
    return random;
}

void Random::Seed(std::uint64_t seed) {
    for (std::uint64_t& word : _state.words) { // spreads near seeds far apart and never gives two zeros
        seed += 0x9E3779B97F4A7C15ull;
        std::uint64_t mixed = seed;
        mixed = (mixed ^ mixed >> 30) * 0xBF58476D1CE4E5B9ull;
        mixed = (mixed ^ mixed >> 27) * 0x94D049BB133111EBull;
        word = mixed ^ mixed >> 31;
    }
}

std::uint32_t Random::NextBits() {
    std::uint64_t a = _state.words[0];
    const std::uint64_t b = _state.words[1];
    _state.words[0] = b;
    a ^= a << 23;
    _state.words[1] = a ^ b ^ a >> 17 ^ b >> 26;
    return static_cast<std::uint32_t>((_state.words[1] + b) >> 32);
}

float Random::Value() {
    constexpr std::uint32_t highest = (1u << 24) - 1; // every step is a number that a float can hold
    return static_cast<float>(NextBits() >> 8) / static_cast<float>(highest);
}

int Random::Range(int low, int high) {
    if (low == high) {
        return low;
    }
    const std::int64_t span = static_cast<std::int64_t>(high) - low;
    const std::uint64_t steps = static_cast<std::uint64_t>(std::abs(span)); // from `low`, up or down
    const std::int64_t step = static_cast<std::int64_t>(NextBits() * steps >> 32);
    return static_cast<int>(span > 0 ? low + step : low - step);
}

// Never leaves its limits by a rounding error, as low + (high - low) * share would.
float Random::Range(float low, float high) { return std::lerp(low, high, Value()); }

bool Random::Chance(float chance) {
    if (chance <= 0.0f || chance >= 1.0f) {
        return chance >= 1.0f;
    }
    return Value() < chance;
}

} // namespace engine
