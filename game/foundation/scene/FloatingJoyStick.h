#pragma once
// FloatingJoyStick: appears under the first finger that touches its area, and steers with it. Held fully up for a while
// it says so: the character runs.

#include "engine/ui/Image.h"

namespace engine {
struct Touch;
}

namespace foundation {

class FloatingJoyStick : public engine::Component {
    COMPONENT(FloatingJoyStick, Component)

public:
    engine::Ref<engine::Image> container;         // where a finger takes it
    engine::Ref<engine::Image> buttonCircle;      // the ring
    engine::Ref<engine::Image> buttonCircleInner; // the knob
    bool doClamp = true;
    bool doNormalize = false;
    float minMagnitude = 0.2f;     // a smaller output counts as none
    float holdTimeRequired = 2.0f; // seconds
    float returnSpeed = 12.0f;     // share of the way home, a second
    bool constrainFingerCenterWithinRing = true;

    FIELDS(container, buttonCircle, buttonCircleInner, doClamp, doNormalize, minMagnitude, holdTimeRequired,
           returnSpeed, constrainFingerCenterWithinRing)

    // -1..1, right and up; the raw one also below the least magnitude.
    engine::Vector2 GetOutput() const { return _output; }
    engine::Vector2 GetOutputRaw() const { return _outputRaw; }
    bool IsFingerDown() const { return _fingerId != none; }
    int GetActiveFingerId() const { return _fingerId; } // -1 when there is none
    bool IsHolding() const { return _hold; }

private:
    static constexpr int none = -1;

    void WhenStarted();
    void EachFrame();
    bool FollowFinger();
    bool TakeFinger(const engine::Touch& touch);
    void Steer(engine::Vector2 fingerPosition);
    void WatchHold();
    void Release();

    engine::Vector2 _output;
    engine::Vector2 _outputRaw;
    bool _hold = false;
    int _fingerId = none;
    double _holdStartTime = 0.0;
    float _deflectionRadius = 1.0f; // units of the canvas
    engine::Vector3 _originalRingPosition;
};

} // namespace foundation
