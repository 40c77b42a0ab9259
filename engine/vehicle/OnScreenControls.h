#pragma once
// Controls for driving with fingers: a plain button and a steering wheel.

#include "engine/ui/Button.h"

namespace engine {

// Makes a button one to drive with: tells whether it is held and whether it was pressed in this frame.
class OnScreenButton : public Component {
    COMPONENT(OnScreenButton, Component)

public:
    using RequiredComponents = ComponentList<Button>;

    bool IsHeld() const;
    bool WasPressed() const;

private:
    void WhenPointerDown(PointerEvent& event);

    std::int64_t _pressedInFrame = -1;
};

// A wheel that a finger turns about its middle, and that turns back when it is let go.
class OnScreenSteeringWheel : public Component {
    COMPONENT(OnScreenSteeringWheel, Component)

public:
    float maxAngle = 200.0f;    // degrees to each side
    float returnSpeed = 420.0f; // degrees a second

    // -1 left, 1 right.
    float GetClampedValue() const { return _angle / maxAngle; }
    bool IsHeld() const { return _isHeld; }
    void ResetWheel();

    FIELDS(maxAngle, returnSpeed)

private:
    void WhenPointerDown(PointerEvent& event);
    void WhenDragged(PointerEvent& event);
    void WhenPointerUp(PointerEvent& event);
    void EachFrame();

    // Of the finger about the middle, clockwise from the top.
    float GetFingerAngle(const PointerEvent& event) const;
    void Turn(float angle);

    float _angle = 0.0f;
    float _lastFingerAngle = 0.0f;
    bool _isHeld = false;
};

} // namespace engine
