#pragma once
// SkipUIAnimation: a row of icons that pulse one after another while time is hurried.

#include "engine/scene/Component.h"
#include "engine/ui/Canvas.h"

#include <vector>

namespace vehicle {

class SkipUIAnimation : public engine::Component {
    COMPONENT(SkipUIAnimation, Component)

public:
    // At the end of a row, hidden.
    static SkipUIAnimation& Add(engine::SceneObject& row);

    void StartAnimation(); // twice is as once
    void StopAnimation();
    bool IsPlaying() const { return _isPlaying; }
    void SetMainVisible(bool isVisible) { _mainCanvasGroup->Show(isVisible); }

    engine::Ref<engine::CanvasGroup> _mainCanvasGroup;
    std::vector<engine::Ref<engine::CanvasGroup>> _skipIcons;
    float _speed = 6.0f;       // radians a second
    float _phaseOffset = 0.9f; // radians from one icon to the next
    float _minAlpha = 0.15f;
    float _maxAlpha = 1.0f;
    FIELDS(_mainCanvasGroup, _skipIcons, _speed, _phaseOffset, _minAlpha, _maxAlpha)

private:
    void WhenCreated() { SetEnabled(false); }
    void WhenDisabled();
    void EachFrame();

    bool _isPlaying = false;
    float _time = 0.0f; // real seconds since it began
};

} // namespace vehicle
