#pragma once
// SimGestureReader: what the player's fingers ask of the view in this frame: a drag turns it, two fingers zoom and turn
// it, two quick taps are told. What begins on the interface belongs to that. The mouse is a finger with a wheel, and
// the gamepad's right stick one that drags.

#include "engine/core/Event.h"
#include "engine/maths/Vector.h"
#include "engine/scene/Component.h"

#include <set>

namespace engine {
struct Touch;
}

namespace cameras {

class SimGestureReader : public engine::Component {
    COMPONENT(SimGestureReader, Component)

public:
    static constexpr int executionOrder = -101; // before whoever obeys
    static constexpr bool isOnePerObject = true;

    float _lookSensitivity = 220.0f;   // degrees for a drag over the whole height of the screen
    float _stickSpeed = 0.5f;          // whole heights a second that the stick is worth
    float _pinchSensitivity = 2.5f;    // of the orbit's scale, for the same
    float _scrollSensitivity = 0.15f;  // of the orbit's scale, for a notch of the wheel
    bool _invertY = false;             // a finger that goes up looks down
    float _doubleTapInterval = 0.35f;  // seconds between two taps
    float _tapTravelTolerance = 0.03f; // of the screen's height that a finger may move in a tap
    FIELDS(_lookSensitivity, _stickSpeed, _pinchSensitivity, _scrollSensitivity, _invertY, _doubleTapInterval,
           _tapTravelTolerance)

    engine::Vector2 GetLookDelta() const { return _lookDelta; } // degrees
    float GetZoomDelta() const { return _zoomDelta; }           // positive is away
    engine::Event<> OnDoubleTap;

private:
    void EachFrame();
    void WhenDisabled();
    void ReadStick();
    void ReadDrag(const engine::Touch& touch);
    void ReadPinch(const engine::Touch& one, const engine::Touch& other);
    void Look(engine::Vector2 pixels);
    void RegisterTap();

    engine::Vector2 _lookDelta;
    float _zoomDelta = 0.0f;
    std::set<int> _uiTouchIds; // began on the interface
    int _activeFingerId = -1;  // that drags; -1 is none
    float _pressTravel = 0.0f; // of the screen's height
    double _lastTapTime = -1e9;
    bool _isPinching = false;
    float _lastPinchDistance = 0.0f;
    engine::Vector2 _lastPinchMidpoint;
};

} // namespace cameras
