#include "game/cameras/SimGestureReader.h"

#include "engine/core/Time.h"
#include "engine/device/Window.h"
#include "engine/input/Input.h"
#include "engine/ui/EventSystem.h"

#include <cmath>
#include <vector>

using namespace engine;

namespace cameras {

COMPONENT_CODE(SimGestureReader)

static bool HasEnded(const Touch& touch) {
    return touch.phase == TouchPhase::Ended || touch.phase == TouchPhase::Cancelled;
}

void SimGestureReader::WhenDisabled() {
    _uiTouchIds.clear();
    _activeFingerId = -1;
    _isPinching = false;
    _lookDelta = {};
    _zoomDelta = 0.0f;
}

void SimGestureReader::EachFrame() {
    _lookDelta = {};
    ReadStick();
    const float wheel = Input::GetMouseWheel();
    const bool scrollsList = wheel != 0.0f && EventSystem::IsOverInterface(Input::GetMousePosition());
    _zoomDelta = scrollsList ? 0.0f : -_scrollSensitivity * wheel;
    std::vector<Touch> fingers;
    for (const Touch& touch : Input::GetTouches()) {
        if (touch.phase == TouchPhase::Began && EventSystem::IsOverInterface(touch.position)) {
            _uiTouchIds.insert(touch.id);
        }
        if (!_uiTouchIds.contains(touch.id)) {
            fingers.push_back(touch);
        } else if (HasEnded(touch)) {
            _uiTouchIds.erase(touch.id);
        }
    }
    if (fingers.size() > 1) {
        return ReadPinch(fingers[0], fingers[1]);
    }
    _isPinching = false;
    if (fingers.empty()) {
        _activeFingerId = -1;
    } else {
        ReadDrag(fingers[0]);
    }
}

// A finger that drags on and on. In a pause it has nothing to show.
void SimGestureReader::ReadStick() {
    const Vector2 stick{Input::GetAxis(GamepadAxis::RightX), Input::GetAxis(GamepadAxis::RightY)};
    Look(stick * (_stickSpeed * Window::GetSize().y * Time::GetDelta()));
}

void SimGestureReader::ReadDrag(const Touch& touch) {
    if (touch.id != _activeFingerId) { // also the one that stays of two
        _activeFingerId = touch.id;
        _pressTravel = touch.phase == TouchPhase::Began ? 0.0f : 1.0f;
        return;
    }
    _pressTravel += touch.delta.Length() / Window::GetSize().y;
    Look(touch.delta);
    if (HasEnded(touch)) {
        _activeFingerId = -1;
        if (touch.phase == TouchPhase::Ended && _pressTravel <= _tapTravelTolerance) {
            RegisterTap();
        }
    }
}

void SimGestureReader::ReadPinch(const Touch& one, const Touch& other) {
    const float distance = (one.position - other.position).Length();
    const Vector2 midpoint = (one.position + other.position) * 0.5f;
    if (std::exchange(_isPinching, true)) {
        _zoomDelta -= _pinchSensitivity * (distance - _lastPinchDistance) / Window::GetSize().y;
        Look(midpoint - _lastPinchMidpoint);
    }
    _activeFingerId = -1;
    _lastPinchDistance = distance;
    _lastPinchMidpoint = midpoint;
}

void SimGestureReader::Look(Vector2 pixels) {
    const Vector2 turn = pixels * (_lookSensitivity / Window::GetSize().y);
    _lookDelta = {turn.x, _invertY ? turn.y : -turn.y};
}

// A third one begins anew.
void SimGestureReader::RegisterTap() {
    const double now = Time::GetUnscaledNow();
    const bool isSecond = now - _lastTapTime <= _doubleTapInterval;
    _lastTapTime = isSecond ? -1e9 : now;
    if (isSecond) {
        OnDoubleTap.Raise();
    }
}

} // namespace cameras
