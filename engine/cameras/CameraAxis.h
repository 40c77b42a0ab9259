#pragma once
// CameraAxis: a value that the player turns, as the yaw of an orbit, and that finds back to its centre when it is let
// alone.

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

    bool recenters = false;
    float recenterWait = 1.0f; // seconds without input
    float recenterTime = 2.0f; // seconds that the way back takes
    float idleTime = 0.0f;     // seconds since it was last turned; infinite when it is called back

    void SetRange(float low, float high, bool isWrapped = false);
    float ClampValue(float wanted) const;
    // Moves the value by this much; nothing for 0.
    void Turn(float amount);
    // Goes back now, without the wait.
    void TriggerRecentering() { idleTime = infinity; }
    void Update(float seconds);
};

} // namespace engine
