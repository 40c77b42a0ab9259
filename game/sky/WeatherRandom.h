#pragma once
// WeatherRandom: the numbers that decide about weather. The same seed gives the same weather.

#include <cstdint>

namespace sky {

class WeatherRandom {
public:
    explicit WeatherRandom(std::uint32_t seed = 0) : _state(seed == 0 ? usualSeed : seed) {}

    static WeatherRandom FromTime();

    std::uint32_t NextUInt();
    float NextFloat() { return static_cast<float>(NextUInt() >> 8) / 16777216.0f; } // 0 up to but not including 1
    float Range(float low, float high) { return low + (high - low) * NextFloat(); }

private:
    static constexpr std::uint32_t usualSeed = 0x9E3779B9;

    std::uint32_t _state;
};

} // namespace sky
