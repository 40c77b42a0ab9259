#pragma once
// CustomMobileVehicleInputProvider: the player's driving input on a phone: pedals and buttons on the screen, the
// steering wheel on the screen, or the phone's tilt, as the settings choose.

#include "engine/vehicle/OnScreenControls.h"
#include "engine/vehicle/VehicleInput.h"
#include "game/vehicle/input/CustomMobileInputButton.h"

namespace vehicle {

class CustomMobileVehicleInputProvider : public engine::VehicleInputProvider {
    COMPONENT(CustomMobileVehicleInputProvider, VehicleInputProvider)

public:
    CLASS_ENUM(HorizontalAxisType, int, Accelerometer, SteeringWheel, Button, Screen)
    CLASS_ENUM(VerticalAxisType, int, Accelerometer, Button, Screen)

    using PlainButton = engine::Ref<engine::OnScreenButton>;

    PlainButton boostButton;
    PlainButton cruiseControlButton;
    PlainButton engineStartStopButton;
    PlainButton extraLightsButton;
    PlainButton flipOverButton;
    PlainButton handbrakeButton;
    PlainButton hazardLightsButton;
    PlainButton highBeamLightsButton;
    PlainButton hornButton;
    PlainButton leftBlinkerButton;
    PlainButton lowBeamLightsButton;
    PlainButton rightBlinkerButton;
    PlainButton shiftDownButton;
    PlainButton shiftUpButton;
    engine::Ref<CustomMobileInputButton> steerLeftButton;
    engine::Ref<CustomMobileInputButton> steerRightButton;
    engine::Ref<CustomMobileInputButton> throttleButton;
    engine::Ref<CustomMobileInputButton> brakeButton;
    HorizontalAxisType steeringInputType = HorizontalAxisType::SteeringWheel;
    engine::Ref<engine::OnScreenSteeringWheel> steeringWheel;
    float tiltSensitivity = 1.5f;
    PlainButton trailerAttachDetachButton;
    VerticalAxisType verticalInputType = VerticalAxisType::Button;

    FIELDS(boostButton, cruiseControlButton, engineStartStopButton, extraLightsButton, flipOverButton, handbrakeButton,
           hazardLightsButton, highBeamLightsButton, hornButton, leftBlinkerButton, lowBeamLightsButton,
           rightBlinkerButton, shiftDownButton, shiftUpButton, steerLeftButton, steerRightButton, throttleButton,
           brakeButton, steeringInputType, steeringWheel, tiltSensitivity, trailerAttachDetachButton, verticalInputType)

    float GetThrottle() override;
    float GetBrake() override;
    float GetSteering() override;
    float GetHandbrake() override;
    bool GetEngineStartStop() override;
    bool GetExtraLights() override;
    bool GetHighBeamLights() override;
    bool GetHazardLights() override;
    bool GetHorn() override;
    bool GetLeftBlinker() override;
    bool GetLowBeamLights() override;
    bool GetRightBlinker() override;
    bool GetShiftDown() override;
    bool GetShiftUp() override;
    bool GetTrailerAttachDetach() override;
    bool GetFlipOver() override;
    bool GetBoost() override;
    bool GetCruiseControl() override;

    // How far the phone is turned, as it is.
    static float TiltSteerAxis();

private:
    float ReadPedal(const engine::Ref<CustomMobileInputButton>& button, float tiltSign) const;
};

} // namespace vehicle
