#include "game/weatherfx/wet/PuddleNoise.h"

#include "engine/maths/Maths.h"
#include "engine/render/ShaderValues.h"

#include <algorithm>
#include <cmath>

using engine::Clamp;
using engine::Vector2;

namespace weatherfx {

static float Fraction(float value) { return value - std::floor(value); }

static Vector2 Scramble(Vector2 cell) {
    const Vector2 q{Fraction(cell.x * 123.34f), Fraction(cell.y * 456.21f)};
    const float mixed = q.x * (q.x + 45.32f) + q.y * (q.y + 45.32f);
    return {q.x + mixed, q.y + mixed};
}

static float Hash21(Vector2 cell) {
    const Vector2 q = Scramble(cell);
    return Fraction(q.x * q.y);
}

static Vector2 Hash22(Vector2 cell) {
    const Vector2 q = Scramble(cell);
    return {Fraction(q.x * q.y), Fraction(q.x + q.y)};
}

static float Wrap(float value, float period) {
    return Clamp(value - std::floor(value / period) * period, 0.0f, period);
}

PuddleNoise::PuddleNoise() {
    const engine::ShaderValues& globals = engine::ShaderGlobals::Get();
    const float repeats = globals.GetFloat("_BakedNoiseInvPeriod");
    const engine::Vector4 offset = globals.GetVector("_BakedNoiseOffset");
    _repeats = globals.GetFloat("_BakedNoiseReady") > 0.5f;
    _period = repeats > 1e-6f ? 1.0f / repeats : 48.0f;
    _shift = Vector2{offset.x, offset.y} * _period;
}

float PuddleNoise::Get(Vector2 place) const {
    if (_repeats) {
        place = {Wrap(place.x + _shift.x, _period), Wrap(place.y + _shift.y, _period)};
    }
    const Vector2 cell{std::floor(place.x), std::floor(place.y)};
    const auto at = [&](float x, float y) {
        const Vector2 corner{cell.x + x, cell.y + y};
        return Hash21(_repeats ? Vector2{Wrap(corner.x, _period), Wrap(corner.y, _period)} : corner);
    };
    const float u = engine::SmoothStep(0.0f, 1.0f, place.x - cell.x);
    const float v = engine::SmoothStep(0.0f, 1.0f, place.y - cell.y);
    const float below = engine::LerpUnclamped(at(0, 0), at(1, 0), u);
    const float above = engine::LerpUnclamped(at(0, 1), at(1, 1), u);
    return engine::LerpUnclamped(below, above, v);
}

float PuddleNoise::GetTwo(Vector2 place) const { return 0.6f * Get(place) + 0.4f * Get(place * 2.0f); }

float PuddleNoise::GetThree(Vector2 place) const {
    return 0.55f * Get(place) + 0.3f * Get(place * 2.0f) + 0.15f * Get(place * 4.0f);
}

float PuddleNoise::GetRidges(Vector2 place) const { return 1.0f - std::fabs(2.0f * Get(place) - 1.0f); }

float PuddleNoise::GetMarble(Vector2 place, float bend) const {
    const Vector2 bent{2.0f * Get(place + Vector2{1.7f, 9.2f}) - 1.0f, 2.0f * Get(place + Vector2{8.3f, 2.8f}) - 1.0f};
    return Get(place + bent * bend);
}

float PuddleNoise::GetCellDistance(Vector2 place) {
    float nearest = 9.0f;
    for (int y = -1; y <= 1; ++y) {
        for (int x = -1; x <= 1; ++x) {
            const Vector2 cell{std::floor(place.x) + static_cast<float>(x),
                               std::floor(place.y) + static_cast<float>(y)};
            nearest = std::min(nearest, (cell + Hash22(cell) - place).Length());
        }
    }
    return nearest;
}

} // namespace weatherfx
