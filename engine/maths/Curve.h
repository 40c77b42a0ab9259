#pragma once
// Curve: a value that changes along a line of keys, smoothly by their tangents. Gradient: the same for colours.

#include "engine/maths/Color.h"

#include <vector>

namespace engine {

struct CurveKey {
    float time = 0.0f;
    float value = 0.0f;
    float inTangent = 0.0f;  // slope before the key; infinite holds the value of the key before
    float outTangent = 0.0f; // slope after it

    RECORD(CurveKey, time, value, inTangent, outTangent)
};

struct Curve {
    std::vector<CurveKey> keys; // by time

    static Curve Constant(float value);
    static Curve Linear(float fromTime, float fromValue, float toTime, float toValue);
    static Curve EaseInOut(float fromTime, float fromValue, float toTime, float toValue);
    // Through these points with smooth tangents.
    static Curve Smooth(std::vector<CurveKey> points);

    // Outside the keys the first and the last one hold. Without keys 0.
    float Evaluate(float time) const;
    bool IsEmpty() const { return keys.empty(); }
    float GetStartTime() const { return keys.empty() ? 0.0f : keys.front().time; }
    float GetEndTime() const { return keys.empty() ? 0.0f : keys.back().time; }

    RECORD(Curve, keys)
};

struct GradientKey {
    float time = 0.0f; // 0..1
    Color color;       // may be brighter than 1

    RECORD(GradientKey, time, color)
};

struct Gradient {
    std::vector<GradientKey> keys; // by time

    // White without keys.
    Color Evaluate(float time) const;

    RECORD(Gradient, keys)
};

} // namespace engine
