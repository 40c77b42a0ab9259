#pragma once
// DriverSteeringIK: keeps a driver's hands on the steering wheel. Each holds the rim and turns with it; when it has
// come too far round, it lets go and takes hold anew, one after the other. With nothing to steer for a while they rest
// in his lap: one of them while the bus rolls, both while it stands. From his own eyes he has finer arms, and nothing
// else.

#include "game/people/crowd/GPUAnimatorInstance.h"

namespace engine {
class Camera;
class MeshRenderer;
} // namespace engine

namespace people {

class DriverSteeringIK : public engine::Component {
    COMPONENT(DriverSteeringIK, Component)

public:
    static constexpr int executionOrder = 110; // after the wheel and the figure's clip

    engine::Ref<engine::SceneObject> wheelTransform; // its rim lies across its z axis
    float wheelRadius = 0.235f;                      // metres
    float rightHandClockDeg = 62.0f;                 // degrees from the top, where the hand is at home
    float leftHandClockDeg = -62.0f;
    float releaseAngleDeg = 100.0f;   // that it may be carried from there
    float repositionSpeed = 900.0f;   // degrees a second
    float gripHoldTime = 0.1f;        // seconds before it may let go again
    float restTransitionSpeed = 3.0f; // a second
    float settlesAfter = 0.5f;        // seconds without steering; then both hands are at home again
    float restsAfter = 8.0f;          // and then they rest
    FIELDS(wheelTransform, wheelRadius, rightHandClockDeg, leftHandClockDeg, releaseAngleDeg, repositionSpeed,
           gripHoldTime, restTransitionSpeed, settlesAfter, restsAfter)

    // Hands in his lap, or back on the wheel, until he has something to steer.
    void GoToRest() { _isResting = true; }
    void GoToWheel() { _isResting = false; }
    void ResetGrip();

    // Along the rim, clockwise from the wheel's own top. Sides are 0 for left and 1 for right.
    float GetGrip(int side) const { return _hands[side].grip; }
    bool IsReleased(int side) const { return _hands[side].isReleased; }
    float GetRest(int side) const { return _hands[side].rest; } // 0 on the wheel, 1 in his lap

private:
    struct Hand {
        float grip = 0.0f; // degrees
        float hold = 0.0f; // seconds
        float lift = 0.0f; // 0 on the rim, 1 on its way over it
        float rest = 0.0f; // 0 on the wheel, 1 in his lap
        bool isReleased = false;
        engine::Ref<engine::MeshRenderer> model; // as he sees it
        engine::Ref<engine::MeshRenderer> forearm;
    };

    void WhenStarted();
    void WhenEnabled();
    void WhenDisabled();
    void EachLateFrame();
    float GetWheelTurn() const;
    float GetClock(int side) const { return side ? rightHandClockDeg : leftHandClockDeg; }
    void UpdateGrip(int side, float turn);
    void UpdateRest(float turn);
    void ShowTo(engine::Camera& camera);
    void PlaceOwnArm(int side);
    void PutHand(Poser& pose, int side) const;

    Hand _hands[2];
    engine::Ref<GPUAnimatorInstance> _instance;
    float _time = 0.0f;
    engine::Vector3 _place;
    bool _wasRolling = false;
    float _steeredTo = 0.0f;   // degrees
    float _withoutWork = 0.0f; // seconds
    bool _isResting = false;
};

} // namespace people
