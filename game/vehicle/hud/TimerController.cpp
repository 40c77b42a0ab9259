#include "game/vehicle/hud/TimerController.h"

#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/vehicle/hud/TimerUI.h"

using namespace engine;
using foundation::GameDebug;

namespace vehicle {

COMPONENT_CODE(TimerController)

// What it counts by: no time passes while it is held.
double TimerController::GetTime() const { return _heldSince.value_or(Time::GetNow()) - _heldFor; }

void TimerController::ResetStartTime(float secondsSoFar) { _startTime = GetTime() - secondsSoFar; }

void TimerController::SetTimerRunningStatus(bool isRunning) {
    _isTimerRunning = isRunning;
    if (!isRunning) {
        _endTime = GetTime();
    }
}

void TimerController::SetHeld(bool isHeld) {
    if (isHeld == _heldSince.has_value()) {
        return;
    }
    if (isHeld) {
        _heldSince = Time::GetNow();
    } else {
        _heldFor += Time::GetNow() - *_heldSince;
        _heldSince.reset();
    }
}

float TimerController::GetElapsedSinceStart() const { return static_cast<float>(GetTime() - _startTime); }

std::string TimerController::GetTotalElapsedTime() const {
    const int minutes = static_cast<int>(GetTotalTimeInSeconds()) / 60;
    return minutes >= 60 ? Format("{0} h : {1} m", minutes / 60, minutes % 60) : Format("{0} m", minutes);
}

// --- The countdown ---

void TimerController::Init(float totalDistance) {
    constexpr float baseTime = 600.0f; // seconds
    constexpr float baseDistance = 167'334.0f;
    SetUIStatus(false);
    SetTimerRunningStatus(false);
    GameDebug::Log(Format("total distance to travel : {0}", totalDistance));
    _timer = baseTime * (totalDistance / baseDistance);
    if (_timerUI) {
        _timerUI->SetTime(0.0f);
    }
    ResetStartTime();
}

void TimerController::AddTimeInSeconds(float seconds) {
    GameDebug::Log(Format("{0}   Time Added", seconds));
    _timer += seconds;
}

void TimerController::SetUIStatus(bool isShown) {
    if (_timerUI) {
        _timerUI->SetActive(isShown);
    }
}

void TimerController::MyUpdate() {
    if (!_isTimerRunning) {
        return;
    }
    _timer -= Time::GetDelta();
    if (_timer <= 0.0f) {
        OnTimeOver.Raise();
        _isTimerRunning = false; // the ride goes on: its time is noted where it ends
    }
    if (_timerUI) {
        _timerUI->SetTime(_timer);
    }
}

} // namespace vehicle
