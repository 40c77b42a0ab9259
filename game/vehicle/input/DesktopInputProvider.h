#pragma once
// DesktopInputProvider: driving with a keyboard or a gamepad. Which key does what stands in RideKeys.h.

#include "engine/vehicle/VehicleInput.h"
#include "game/ui/ride/RideKeys.h"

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

    // One that has an arrow, too.
    struct DrivingKey {
        ui::RideKey id;
        bool isArrowForMenu = false;

        float Read(); // 0 or 1; once a frame
    };
    DrivingKey _throttleKey{ui::RideKey::Throttle};
    DrivingKey _brakeKey{ui::RideKey::Brake};
    DrivingKey _leftKey{ui::RideKey::SteerLeft};
    DrivingKey _rightKey{ui::RideKey::SteerRight};

    // What the keys stand for: a key is down or up, a foot and a hand take their time.
    float _throttle = 0.0f;
    float _brake = 0.0f;
    float _brakesFor = 0.0f; // seconds
    float _liftedFor = 0.0f; // seconds more
    float _steering = 0.0f;
    bool _pullsHandbrake = false; // with the gamepad
};

} // namespace vehicle
