#include "game/sky/WeatherRandom.h"

#include "engine/core/Time.h"

namespace sky {

WeatherRandom WeatherRandom::FromTime() {
    const auto milliseconds = static_cast<std::int64_t>(engine::Time::GetRealNow() * 1000.0);
    return WeatherRandom(static_cast<std::uint32_t>(milliseconds) * 0x9E3779B1u ^ 0xA511E9B3u);
}

std::uint32_t WeatherRandom::NextUInt() {
    _state ^= _state << 13;
    _state ^= _state >> 17;
    _state ^= _state << 5;
    return _state;
}

} // namespace sky
