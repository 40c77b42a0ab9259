/*
 * Turns pointer events into input for driving. The button remembers the frame of its last press,
 * while the wheel adds up how far the finger has moved about its middle. Whatever moves the wheel,
 * be it a drag, a reset or the way back after release, goes through Turn, which limits the angle
 * and rotates the object.
 */
#include "engine/vehicle/OnScreenControls.h"

#include "engine/core/Time.h"
#include "engine/ui/EventSystem.h"

#include <cmath>

namespace engine {

COMPONENT_CODE(OnScreenButton)
COMPONENT_CODE(OnScreenSteeringWheel)

bool OnScreenButton::IsHeld() const { return GetComponent<Button>()->IsPressed(); }
bool OnScreenButton::WasPressed() const { return _pressedInFrame == Time::GetFrameCount(); }

void OnScreenButton::WhenPointerDown(PointerEvent&) {
    if (GetComponent<Button>()->IsInteractable()) {
        _pressedInFrame = Time::GetFrameCount();
    }
}

float OnScreenSteeringWheel::GetFingerAngle(const PointerEvent& event) const {
    const Vector3 middle = GetObject().GetPosition();
    // With x first, the angle is 0 straight up and 90 to the right.
    return std::atan2(event.position.x - middle.x, event.position.y - middle.y) * radiansToDegrees;
}

void OnScreenSteeringWheel::WhenPointerDown(PointerEvent& event) {
    _isHeld = true;
    // Only remembers where the finger is, so the wheel doesn't jump towards it.
    _lastFingerAngle = GetFingerAngle(event);
}

void OnScreenSteeringWheel::WhenDragged(PointerEvent& event) {
    const float finger = GetFingerAngle(event);
    Turn(_angle + DeltaAngle(_lastFingerAngle, finger)); // step by step, so that it can go beyond half a turn
    _lastFingerAngle = finger;
}

void OnScreenSteeringWheel::WhenPointerUp(PointerEvent&) { _isHeld = false; }

void OnScreenSteeringWheel::EachFrame() {
    if (!_isHeld && _angle != 0.0f) {
        Turn(MoveTowards(_angle, 0.0f, returnSpeed * Time::GetDelta()));
    }
}

void OnScreenSteeringWheel::ResetWheel() {
    _isHeld = false;
    Turn(0.0f);
}

void OnScreenSteeringWheel::Turn(float angle) {
    // The excess is dropped, so a finger that went past the stop turns the wheel back as soon as
    // it reverses.
    _angle = Clamp(angle, -maxAngle, maxAngle);
    GetObject().SetLocalEulerAngles({0.0f, 0.0f, -_angle}); // positive turns counter-clockwise on a canvas
}

} // namespace engine
