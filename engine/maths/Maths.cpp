/*
 * Rounds doubles to ints and moves, wraps and smooths floats and angles. The four rounding
 * functions differ in their direction only and share ToInt for the cast. The angle functions rest
 * on Repeat, while SmoothDamp puts a speed limit and an overshoot check around DampWay. Its
 * velocity belongs to the caller, who has to pass the same variable on each step.
 */
#include "engine/maths/Maths.h"

#include <algorithm>
#include <limits>

namespace engine {

// Casting a number that no int can hold is undefined, so it is held within the ints first.
static int ToInt(double whole) {
    // NaN fails both comparisons in Clamp and would reach the cast unchanged.
    if (std::isnan(whole)) {
        return 0;
    }
    constexpr double lowest = std::numeric_limits<int>::min();
    constexpr double highest = std::numeric_limits<int>::max();
    return static_cast<int>(Clamp(whole, lowest, highest));
}

int RoundToInt(double value) { return ToInt(std::nearbyint(value)); }
int FloorToInt(double value) { return ToInt(std::floor(value)); }
int CeilToInt(double value) { return ToInt(std::ceil(value)); }
int TruncateToInt(double value) { return ToInt(std::trunc(value)); }

float MoveTowards(float current, float target, float step) {
    return std::abs(target - current) <= step ? target : current + Sign(target - current) * step;
}

// Floor makes negative values wrap upwards: -30 in 360 gives -30 + 360 = 330. The clamp catches
// results that rounding puts just outside.
float Repeat(float value, float length) { return Clamp(value - std::floor(value / length) * length, 0.0f, length); }

float PingPong(float value, float length) { return length - std::abs(Repeat(value, length * 2.0f) - length); }

float DeltaAngle(float from, float to) {
    // From 350 to 10 the difference of -340 wraps to 20; from 10 to 350 it is 340, which becomes
    // -20.
    const float difference = Repeat(to - from, 360.0f);
    return difference > 180.0f ? difference - 360.0f : difference;
}

float LerpAngle(float from, float to, float share) { return from + DeltaAngle(from, to) * Clamp01(share); }

float SmoothDamp(float current, float target, float& velocity, float smoothTime, float deltaTime, float maxSpeed) {
    if (deltaTime <= 0.0f) {
        return current;
    }
    // A goal further away than this is treated as if it were this near, which limits the speed.
    const float longestWay = maxSpeed * std::max(smoothTime, 0.0001f);
    const float way = Clamp(current - target, -longestWay, longestWay);
    const float reached = current - way + DampWay(way, velocity, smoothTime, deltaTime);
    // The step went past the real target, so it ends there at rest; a kept velocity would carry
    // the next call beyond it.
    if ((current < target && target < reached) || (current > target && target > reached)) {
        velocity = 0.0f;
        return target;
    }
    return reached;
}

bool Approximately(float a, float b) {
    constexpr float smallest = std::numeric_limits<float>::denorm_min() * 8.0f;
    return std::abs(b - a) < std::max(1e-6f * std::max(std::abs(a), std::abs(b)), smallest);
}

} // namespace engine
