#pragma once
// Damping of cameras, in seconds: the time in which 99 % of a gap are closed. Time below 0 closes it at once.

#include <cmath>

namespace engine {

inline constexpr float dampingRate = 4.6f; // e^-4.6 is 1 %

// The share of a gap that is closed in this time.
inline float GetClosedShare(float damping, float seconds) {
    return seconds < 0.0f || damping <= 0.0f ? 1.0f : 1.0f - std::exp(-dampingRate * seconds / damping);
}

// What is left of a gap to something that went on by `movement` in this time. Exact for an even movement: a camera
// behind a bus keeps a steady distance however uneven the frames are.
inline float GetGapAfter(float gap, float movement, float damping, float seconds) {
    if (seconds < 0.0f || damping <= 0.0f) {
        return 0.0f;
    }
    if (seconds == 0.0f) {
        return gap + movement;
    }
    const float rate = dampingRate / damping;
    const float lag = movement / (seconds * rate);
    return lag + (gap - lag) * std::exp(-rate * seconds);
}

} // namespace engine
