#include "game/vehicle/hud/TimerController.h"

#include "engine/core/Format.h"
#include "engine/core/Time.h"

using namespace engine;

namespace vehicle {

COMPONENT_CODE(TimerController)

void TimerController::ResetStartTime(float secondsSoFar) { _startTime = Time::GetNow() - secondsSoFar; }

void TimerController::SetTimerRunningStatus(bool isRunning) {
    if (!isRunning) {
        _endTime = Time::GetNow();
    }
}

float TimerController::GetElapsedSinceStart() const { return static_cast<float>(Time::GetNow() - _startTime); }

std::string TimerController::GetTotalElapsedTime() const {
    const int minutes = static_cast<int>(GetTotalTimeInSeconds()) / 60;
    return minutes >= 60 ? Format("{0} h : {1} m", minutes / 60, minutes % 60) : Format("{0} m", minutes);
}

} // namespace vehicle
