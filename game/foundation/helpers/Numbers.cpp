/*
 * Small calculations that keep no state: values carried between ranges, rounding, comparison with
 * a tolerance, and steps on a ring.
 */
#include "game/foundation/helpers/Numbers.h"

#include "engine/core/Format.h"
#include "engine/maths/Maths.h"

#include <cmath>

namespace foundation {

using namespace engine;

float Remap(float value, float from1, float to1, float from2, float to2) {
    // from1 and to1 must differ, as their distance is the divisor. 5 taken from 0..10 to 100..200
    // gives 150.
    return (value - from1) / (to1 - from1) * (to2 - from2) + from2;
}

float RemapClamped(float value, float from1, float to1, float from2, float to2) {
    return Clamp(Remap(value, from1, to1, from2, to2), from2, to2);
}

float Round(float value, int digits) {
    const float scale = std::pow(10.0f, static_cast<float>(digits));
    return std::nearbyint(value * scale) / scale;
}

std::string RoundToString(double value) {
    const double rounded = std::nearbyint(value * 100.0) / 100.0;
    return FormatNumber(rounded, rounded == std::trunc(rounded) ? "0" : "0.00");
}

bool Approximately(Vector3 a, Vector3 b, float tolerance) {
    return Approximately(a.x, b.x, tolerance) && Approximately(a.y, b.y, tolerance) &&
           Approximately(a.z, b.z, tolerance);
}

int GetDifferenceInRotatingArray(int a, int b, int len) {
    // Gives 0 even for a ring without places, where the loop would find nothing.
    if (a == 0 && b == 0) {
        return 0;
    }
    for (int steps = 0; steps < len; ++steps) {
        // For a = 1, b = 4 and len = 5, (4 + 2) % 5 is 1, so the answer is 2.
        if ((b + steps) % len == a) {
            return steps;
        }
    }
    return -1;
}

} // namespace foundation
