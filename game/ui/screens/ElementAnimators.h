#pragma once
// What moves or grows while an element opens and closes, beside the element's own fade.
//
//   CanvasElementAnimator          on the element: moves what is to move in it
//   UIElementAnimator              on any part: moves that part with its element, or when it is told to
//   UIElementAnimatorController    tells all such parts below it, as a toggle's listener

#include "engine/animation/Ease.h"
#include "game/ui/screens/CanvasElement.h"

#include <vector>

namespace ui {

GAME_ENUM(AnimationType, int, Scale, Move)

struct AnimationParameter {
    AnimationType animationType = AnimationType::Scale;
    float delay = 0.0f; // seconds
    engine::Ease easeType = engine::defaultEase;
    engine::Vector3 startValue; // a scale; of moves, x and y are an anchored position
    engine::Vector3 endValue;

    // The same way back. The delay is the caller's.
    AnimationParameter Reversed(float newDelay) const;
    // In this many seconds, after the delay. Takes the place of what is still running.
    void Play(engine::RectTransform& rect, float seconds, engine::Ref<engine::Tween>& running) const;

    RECORD(AnimationParameter, animationType, delay, easeType, startValue, endValue)
};

class CanvasElementAnimator : public foundation::ExtendedComponent {
    COMPONENT(CanvasElementAnimator, ExtendedComponent)

public:
    AnimationParameter openAnimation;
    AnimationParameter closeAnimation;

    // Makes one of the two the reverse of the other.
    void UseOpenInfo() { closeAnimation = openAnimation.Reversed(closeAnimation.delay); }
    void UseCloseInfo() { openAnimation = closeAnimation.Reversed(openAnimation.delay); }

    FIELDS(openAnimation, closeAnimation)

private:
    void WhenEnabled();
    void WhenDisabled();
    void OnOpenStart(float seconds);
    void OnCloseStart(float seconds);
    CanvasElement& GetCanvasElement();

    engine::Ref<CanvasElement> _canvasElement;
    engine::Ref<engine::Tween> _running;
};

class UIElementAnimator : public foundation::ExtendedComponent {
    COMPONENT(UIElementAnimator, ExtendedComponent)

public:
    AnimationParameter openAnimation;
    AnimationParameter closeAnimation;
    engine::Ref<CanvasElement> _parentElement; // may be none

    void OpenAnimation(float seconds);
    void CloseAnimation(float seconds);
    void UseOpenInfo() { closeAnimation = openAnimation.Reversed(closeAnimation.delay); }
    void UseCloseInfo() { openAnimation = closeAnimation.Reversed(openAnimation.delay); }

    FIELDS(openAnimation, closeAnimation, _parentElement)

private:
    void WhenEnabled();
    void WhenDisabled();

    engine::Ref<engine::Tween> _running;
};

class UIElementAnimatorController : public engine::Component {
    COMPONENT(UIElementAnimatorController, Component)

public:
    void ToggleAnimatorController(bool isChecked, float seconds);

private:
    void WhenCreated();

    std::vector<engine::Ref<UIElementAnimator>> canvasElementAnimator;
};

} // namespace ui
