#pragma once
// CameraAxis: a value that the player turns, as the yaw of an orbit. It gathers speed, coasts to a stop, and finds back
// to its centre when it is let alone.

#include "engine/core/Fields.h"
#include "engine/maths/Maths.h"

#include <string>

namespace engine {

struct CameraAxis {
    std::string name; // what gestures address it by, as "Look Orbit X"
    float value = 0.0f;
    float center = 0.0f;
    float lowest = 0.0f;
    float highest = 0.0f;
    bool wraps = false;

    float accelerationTime = 0.0f; // seconds until it turns as fast as it is driven
    float decelerationTime = 0.0f;

    bool recenters = false;
    float recenterWait = 1.0f; // seconds without input
    float recenterTime = 2.0f; // seconds that the way back takes

    float speed = 0.0f; // a second, as it is driven
    float recenterSpeed = 0.0f;
    float idleTime = 0.0f; // seconds since it was last turned; infinite when it is called back

    void SetRange(float low, float high, bool isWrapped = false);
    float ClampValue(float wanted) const;

    // The player's input, once a frame: how fast it is to turn, in units a second; 0 lets it coast.
    void Drive(float rate, float seconds);
    // Moves the value by this much at once; nothing for 0.
    void Turn(float amount);

    void SnapToCenter();
    // Goes back now, without the wait.
    void TriggerRecentering();
    void Update(float seconds);

    RECORD(CameraAxis, name, value, center, lowest, highest, wraps, accelerationTime, decelerationTime, recenters,
           recenterWait, recenterTime)
};

} // namespace engine
