#pragma once
// TimerController: how long the ride has taken, in game time: it stands still while the game is paused. It sits on the
// HUD.

#include "engine/scene/Component.h"

#include <string>

namespace vehicle {

class TimerController : public engine::Component {
    COMPONENT(TimerController, Component)

public:
    static constexpr bool isOnePerObject = true;

    void ResetStartTime(float secondsSoFar = 0.0f); // the ride begins, or goes on
    void SetTimerRunningStatus(bool isRunning);     // false notes the time: at a pause, and at the end

    float GetElapsedSinceStart() const;                                                       // seconds
    float GetTotalTimeInSeconds() const { return static_cast<float>(_endTime - _startTime); } // up to the last stop
    // The same to be read: "1 h : 30 m", or "45 m".
    std::string GetTotalElapsedTime() const;

private:
    double _startTime = 0.0;
    double _endTime = 0.0;
};

} // namespace vehicle
