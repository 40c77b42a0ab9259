#pragma once
// TimerUI: shows a countdown as "09:45". In its last ten seconds it blinks red.

#include "engine/scene/Component.h"
#include "engine/ui/Label.h"

namespace vehicle {

class TimerUI : public engine::Component {
    COMPONENT(TimerUI, Component)

public:
    engine::Ref<engine::SceneObject> _timerTextConatiner; // comes and goes with it
    engine::Ref<engine::Label> _timerText;
    engine::Color _timerTextStartColor{1, 1, 1, 1};
    bool isTimerStoped = false; // keeps what it shows
    FIELDS(_timerTextConatiner, _timerText, _timerTextStartColor, isTimerStoped)

    void SetTime(float seconds); // -1 shows nothing
    float GetTime() const { return _time; }

    void SetActive(bool isActive);
    bool IsActive() const { return _isActive; }

private:
    float _time = 0.0f;
    bool _isActive = false;
};

} // namespace vehicle
