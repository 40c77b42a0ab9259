#pragma once
// Number helpers that the whole game shares. Angles are in degrees.

#include <cmath>
#include <cstdint>

namespace engine {

inline constexpr float pi = 3.14159265358979323846f;
inline constexpr float degreesToRadians = pi / 180.0f;
inline constexpr float radiansToDegrees = 180.0f / pi;
inline constexpr float infinity = HUGE_VALF;

// Tolerates limits in the wrong order, where std::clamp is undefined: the lower one is asked first.
template <class T>
constexpr T Clamp(T value, T low, T high) {
    if (value < low) {
        return low;
    }
    return value > high ? high : value;
}

constexpr float Clamp01(float value) { return Clamp(value, 0.0f, 1.0f); }

// To the nearest whole number, halves to the even one. Out of range gives the nearest int, NaN gives 0.
int RoundToInt(double value);
// Towards negative and positive infinity, with the same care for values that no int can hold.
int FloorToInt(double value);
int CeilToInt(double value);
// Towards zero.
int TruncateToInt(double value);

// Between a and b; `share` is held within 0..1.
constexpr float Lerp(float a, float b, float share) { return a + (b - a) * Clamp01(share); }
constexpr float LerpUnclamped(float a, float b, float share) { return a + (b - a) * share; }

// Where `value` lies between a and b, held within 0..1; 0 when a equals b.
constexpr float InverseLerp(float a, float b, float value) { return a == b ? 0.0f : Clamp01((value - a) / (b - a)); }

constexpr float SmoothStep(float from, float to, float share) {
    const float t = Clamp01(share);
    return LerpUnclamped(from, to, t * t * (3.0f - 2.0f * t));
}

// Goes from `current` to `target` by at most `step`.
float MoveTowards(float current, float target, float step);

// The shortest turn from one angle to another, -180..180.
float DeltaAngle(float from, float to);
float LerpAngle(float from, float to, float share);

// Into 0..length, counted round.
float Repeat(float value, float length);
// Into 0..length and back again.
float PingPong(float value, float length);

// What is left of the way to a goal after `deltaTime` on a critically damped spring. For numbers and vectors.
template <class T>
T DampWay(T way, T& velocity, float smoothTime, float deltaTime) {
    const float omega = 2.0f / (smoothTime > 0.0001f ? smoothTime : 0.0001f);
    const float x = omega * deltaTime;
    const float decay = 1.0f / (1.0f + x + 0.48f * x * x + 0.235f * x * x * x); // close to exp(-x)
    const T pull = (velocity + way * omega) * deltaTime;
    velocity = (velocity - pull * omega) * decay;
    return (way + pull) * decay;
}

// Follows `target` on such a spring, which arrives after about `smoothTime` seconds and never overshoots.
float SmoothDamp(float current, float target, float& velocity, float smoothTime, float deltaTime,
                 float maxSpeed = infinity);

// Equal within the accuracy of single precision.
bool Approximately(float a, float b);

constexpr float Sign(float value) { return value >= 0.0f ? 1.0f : -1.0f; }

} // namespace engine
