/*
 * Moves one bounded value by input and eases it back to its centre. Drive turns a rate into speed
 * and passes it to Turn, which clears the idle time; Update counts that time up and, once the wait
 * is over, moves the value home. An infinite idle time marks a return that was asked for.
 */
#include "engine/cameras/CameraAxis.h"

#include "engine/cameras/Damping.h"

namespace engine {

constexpr float smoothShare = 0.3f; // a smooth way closes 99 % of its gap in 3.3 times its smooth time

void CameraAxis::SetRange(float low, float high, bool isWrapped) {
    lowest = low;
    highest = high;
    wraps = isWrapped;
    value = ClampValue(value);
}

float CameraAxis::ClampValue(float wanted) const {
    if (wraps && highest > lowest) {
        // With a range of -180 to 180, 190 lies 370 above the lowest, which repeats to 10 and
        // gives -170.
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

void CameraAxis::Drive(float rate, float seconds) {
    const bool isFaster = std::abs(rate) > std::abs(speed);
    speed += (rate - speed) * GetClosedShare(isFaster ? accelerationTime : decelerationTime, seconds);
    // A speed that only faded would keep making tiny turns, and each would clear the idle time and
    // hold off the recentring.
    if (rate == 0.0f && std::abs(speed) * seconds < 1e-4f) {
        speed = 0.0f;
    }
    Turn(speed * seconds);
}

void CameraAxis::SnapToCenter() {
    value = center;
    speed = 0.0f;
    idleTime = 0.0f;
}

void CameraAxis::TriggerRecentering() {
    speed = 0.0f;
    idleTime = infinity;
}

void CameraAxis::Update(float seconds) {
    idleTime += seconds;
    const bool isTriggered = idleTime == infinity;
    if (!isTriggered && (!recenters || idleTime < recenterWait)) {
        recenterSpeed = 0.0f;
        return;
    }
    float missing = center - value;
    // Takes the shorter way round: from 170 to -170 the gap of -340 becomes 20.
    if (wraps && std::abs(missing) > (highest - lowest) / 2.0f) {
        missing -= std::copysign(highest - lowest, missing);
    }
    if (std::abs(missing) < 0.01f || recenterTime <= 0.0f) {
        value = center;
        idleTime = isTriggered ? 0.0f : idleTime;
        return;
    }
    value = ClampValue(SmoothDamp(value, value + missing, recenterSpeed, recenterTime * smoothShare, seconds));
}

} // namespace engine
