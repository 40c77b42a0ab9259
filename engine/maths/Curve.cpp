#include "engine/maths/Curve.h"

#include "engine/maths/Maths.h"

#include <algorithm>

namespace engine {

Curve Curve::Constant(float value) { return {{{0.0f, value, 0.0f, 0.0f}}}; }

Curve Curve::Linear(float fromTime, float fromValue, float toTime, float toValue) {
    const float slope = toTime == fromTime ? 0.0f : (toValue - fromValue) / (toTime - fromTime);
    return {{{fromTime, fromValue, slope, slope}, {toTime, toValue, slope, slope}}};
}

Curve Curve::EaseInOut(float fromTime, float fromValue, float toTime, float toValue) {
    return {{{fromTime, fromValue, 0.0f, 0.0f}, {toTime, toValue, 0.0f, 0.0f}}};
}

Curve Curve::Smooth(std::vector<CurveKey> points) {
    const auto slope = [&](std::size_t a, std::size_t b) {
        const float time = points[b].time - points[a].time;
        return time == 0.0f ? 0.0f : (points[b].value - points[a].value) / time;
    };
    for (std::size_t i = 0; i < points.size(); ++i) {
        const std::size_t before = i == 0 ? 0 : i - 1;
        const std::size_t after = std::min(i + 1, points.size() - 1);
        points[i].inTangent = points[i].outTangent = slope(before, after);
    }
    return {std::move(points)};
}

float Curve::Evaluate(float time) const {
    if (keys.empty()) {
        return 0.0f;
    }
    const auto after = std::ranges::upper_bound(keys, time, {}, &CurveKey::time);
    if (after == keys.begin()) {
        return keys.front().value;
    }
    if (after == keys.end()) {
        return keys.back().value;
    }
    const CurveKey& a = *(after - 1);
    const CurveKey& b = *after;
    if (std::isinf(a.outTangent) || std::isinf(b.inTangent)) {
        return a.value;
    }
    const float length = b.time - a.time;
    const float t = (time - a.time) / length;
    const float t2 = t * t;
    const float t3 = t2 * t;
    return (2 * t3 - 3 * t2 + 1) * a.value + (t3 - 2 * t2 + t) * a.outTangent * length + (3 * t2 - 2 * t3) * b.value +
           (t3 - t2) * b.inTangent * length;
}

Color Gradient::Evaluate(float time) const {
    if (keys.empty()) {
        return Color::White();
    }
    const auto after = std::ranges::upper_bound(keys, time, {}, &GradientKey::time);
    if (after == keys.begin()) {
        return keys.front().color;
    }
    if (after == keys.end()) {
        return keys.back().color;
    }
    const GradientKey& a = *(after - 1);
    return Lerp(a.color, after->color, (time - a.time) / (after->time - a.time));
}

} // namespace engine
