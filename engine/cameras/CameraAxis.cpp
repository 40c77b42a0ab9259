#include "engine/cameras/CameraAxis.h"

namespace engine {

void CameraAxis::SetRange(float low, float high, bool isWrapped) {
    lowest = low;
    highest = high;
    wraps = isWrapped;
    value = ClampValue(value);
}

float CameraAxis::ClampValue(float wanted) const {
    if (wraps && highest > lowest) {
        return lowest + Repeat(wanted - lowest, highest - lowest);
    }
    return Clamp(wanted, lowest, highest);
}

void CameraAxis::Turn(float amount) {
    if (amount != 0.0f) {
        value = ClampValue(value + amount);
        idleTime = 0.0f;
    }
}

void CameraAxis::Update(float seconds) {
    idleTime += seconds;
    const bool isTriggered = idleTime == infinity;
    if (!isTriggered && (!recenters || idleTime < recenterWait)) {
        return;
    }
    float missing = center - value;
    if (wraps && std::abs(missing) > (highest - lowest) / 2.0f) {
        missing -= std::copysign(highest - lowest, missing);
    }
    // Closes 99 % of the gap in the time that it has.
    const float share = recenterTime > 0.0f ? 1.0f - std::exp(-4.6f * seconds / recenterTime) : 1.0f;
    value = std::abs(missing) < 0.01f ? center : ClampValue(value + missing * share);
    if (isTriggered && value == center) {
        idleTime = 0.0f;
    }
}

} // namespace engine
