#pragma once
// TimerController: how long the ride has taken, in game time: it stands still while the game is paused. It sits on the
// HUD.
//
// It can count down, too, from a time that suits the length of the way:
//
//   timer.Init(2500);
//   timer.SetTimerRunningStatus(true);
//   timer.MyUpdate(); // each frame

#include "engine/core/Event.h"
#include "engine/scene/Component.h"

#include <optional>
#include <string>

namespace vehicle {

class TimerUI;

class TimerController : public engine::Component {
    COMPONENT(TimerController, Component)

public:
    static constexpr bool isOnePerObject = true;

    engine::Ref<TimerUI> _timerUI; // shows the countdown; may be missing
    FIELDS(_timerUI)

    // --- The time that the ride has taken ---

    void ResetStartTime(float secondsSoFar = 0.0f); // the ride begins, or goes on
    void SetTimerRunningStatus(bool isRunning);     // false notes the time: at a pause, and at the end
    // Meanwhile no time passes for the ride, as while people get in.
    void SetHeld(bool isHeld);

    float GetElapsedSinceStart() const;                                                       // seconds
    float GetTotalTimeInSeconds() const { return static_cast<float>(_endTime - _startTime); } // up to the last stop
    // The same to be read: "1 h : 30 m", or "45 m".
    std::string GetTotalElapsedTime() const;

    // --- The countdown ---

    void Init(float totalDistance); // metres; it stands still and hidden until it is told to run
    void AddTimeInSeconds(float seconds);
    void SetUIStatus(bool isShown);
    void MyUpdate();

    float GetTimeRemaining() const { return _timer; }
    bool IsTimerRunning() const { return _isTimerRunning; }
    engine::Event<> OnTimeOver;

private:
    double GetTime() const;

    double _startTime = 0.0;
    double _endTime = 0.0;
    std::optional<double> _heldSince;
    double _heldFor = 0.0; // seconds, each time before
    float _timer = 0.0f;
    bool _isTimerRunning = true;
};

} // namespace vehicle
