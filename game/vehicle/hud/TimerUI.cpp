#include "game/vehicle/hud/TimerUI.h"

#include "engine/core/Format.h"

#include <algorithm>
#include <cmath>

using namespace engine;

namespace vehicle {

COMPONENT_CODE(TimerUI)

static std::string ToClock(float time) {
    if (time == -1.0f) {
        return "";
    }
    const int seconds = std::max(0, static_cast<int>(time));
    return Format("{0:00}:{1:00}", seconds / 60 % 60, seconds % 60);
}

void TimerUI::SetTime(float seconds) {
    constexpr float lastSeconds = 10.0f;
    if (isTimerStoped) {
        return;
    }
    _time = seconds;
    _timerText->SetText(ToClock(seconds));
    const bool isFirstHalf = seconds - std::trunc(seconds) > 0.5f; // of a second that counts down
    _timerText->SetColor(seconds < lastSeconds && isFirstHalf ? Color{1, 0, 0, 1} : _timerTextStartColor);
}

void TimerUI::SetActive(bool isActive) {
    _isActive = isActive;
    _timerTextConatiner->SetActive(isActive);
    GetObject().SetActive(isActive);
}

} // namespace vehicle
