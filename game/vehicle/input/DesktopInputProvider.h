#pragma once
// DesktopInputProvider: driving with a keyboard or a gamepad.
//
//   W A S D or arrows   throttle, steering, brake        Space   handbrake          E   engine on and off
//   . and ,             gear up and down                 H       horn               L   low beam, K high beam
//   Z, X and C          left, right and hazard lights    B       cruise control
//   Gamepad: triggers, left stick, South handbrake, North engine, shoulders change gear, left stick's press is the
//   horn, pad up the low beam, pad left and right the indicators

#include "engine/input/Input.h"
#include "engine/vehicle/VehicleInput.h"

namespace vehicle {

class DesktopInputProvider : public engine::VehicleInputProvider {
    COMPONENT(DesktopInputProvider, VehicleInputProvider)

public:
    static constexpr int executionOrder = -110; // before the vehicle asks

    float GetThrottle() override;
    float GetBrake() override;
    float GetSteering() override;
    float GetHandbrake() override;
    bool GetEngineStartStop() override;
    bool GetHighBeamLights() override;
    bool GetHazardLights() override;
    bool GetHorn() override;
    bool GetLeftBlinker() override;
    bool GetLowBeamLights() override;
    bool GetRightBlinker() override;
    bool GetShiftDown() override;
    bool GetShiftUp() override;
    bool GetCruiseControl() override;

private:
    void EachFrame();
    bool PullsHandbrake() const;
    void LiftFootAtStandstill();

    struct Arrow {
        engine::Key key;
        bool isForMenu = false;

        bool IsHeld();
    };
    Arrow _up{engine::Key::Up};
    Arrow _down{engine::Key::Down};
    Arrow _left{engine::Key::Left};
    Arrow _right{engine::Key::Right};

    // What the keys stand for: a key is down or up, a foot and a hand take their time.
    float _throttle = 0.0f;
    float _brake = 0.0f;
    float _brakesFor = 0.0f; // seconds
    float _liftedFor = 0.0f; // seconds more
    float _steering = 0.0f;
    bool _pullsHandbrake = false; // with the gamepad
};

} // namespace vehicle
