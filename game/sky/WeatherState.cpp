#include "game/sky/WeatherState.h"

#include "game/sky/WeatherType.h"

#include <array>
#include <bit>

namespace sky {

using engine::Color;
using engine::Repeat;

namespace {

constexpr std::size_t valueCount = 35;
using Values = std::array<float, valueCount>;
static_assert(sizeof(WeatherState) == sizeof(Values), "a member of the weather that is no float can't be blended");

constexpr float WeatherState::* compared[] = {
    &WeatherState::cloudCoverage,
    &WeatherState::cloudDensity,
    &WeatherState::cloudType,
    &WeatherState::cloudAltitude,
    &WeatherState::fogDensity,
    &WeatherState::fogStartDistance,
    &WeatherState::fogColorBlend,
    &WeatherState::authoredFogWeight,
    &WeatherState::rain,
    &WeatherState::snow,
    &WeatherState::windSpeed,
    &WeatherState::wetness,
    &WeatherState::snowCover,
    &WeatherState::lightningProbability,
    &WeatherState::ambientIntensityMultiplier,
    &WeatherState::skyExponent,
    &WeatherState::sunIntensityMultiplier,
};

bool IsNear(float a, float b, float epsilon) { return a - b >= -epsilon && a - b <= epsilon; }

bool IsNear(Color a, Color b, float epsilon) {
    return IsNear(a.r, b.r, epsilon) && IsNear(a.g, b.g, epsilon) && IsNear(a.b, b.b, epsilon);
}

} // namespace

WeatherState WeatherState::FromWeatherType(const engine::Ref<WeatherType>& type) {
    return type ? type->ToState() : Clear();
}

WeatherState WeatherState::Lerp(const WeatherState& a, const WeatherState& b, float share) {
    const auto from = std::bit_cast<Values>(a);
    const auto to = std::bit_cast<Values>(b);
    Values values;
    for (std::size_t i = 0; i < valueCount; ++i) {
        values[i] = engine::Lerp(from[i], to[i], share);
    }
    auto state = std::bit_cast<WeatherState>(values);
    const float turn = engine::DeltaAngle(a.windDirection, b.windDirection);
    state.windDirection = Repeat(a.windDirection + turn * engine::Clamp01(share), 360.0f);
    return state;
}

bool WeatherState::ApproximatelyEquals(const WeatherState& other, float epsilon) const {
    for (float WeatherState::* value : compared) {
        if (!IsNear(this->*value, other.*value, epsilon)) {
            return false;
        }
    }
    return IsNear(engine::DeltaAngle(windDirection, other.windDirection), 0.0f, epsilon) &&
           IsNear(fogColorTint, other.fogColorTint, epsilon) && IsNear(fogColorTint.a, other.fogColorTint.a, epsilon) &&
           IsNear(skyTint, other.skyTint, epsilon);
}

engine::Vector2 WeatherState::GetWindDirectionXZ() const {
    const float angle = windDirection * engine::degreesToRadians;
    return {std::sin(angle), std::cos(angle)};
}

engine::Vector3 WeatherState::GetWindVelocity() const {
    const engine::Vector2 direction = GetWindDirectionXZ();
    return {direction.x * windSpeed, 0.0f, direction.y * windSpeed};
}

} // namespace sky
