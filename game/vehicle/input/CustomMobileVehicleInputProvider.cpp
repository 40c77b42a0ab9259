#include "game/vehicle/input/CustomMobileVehicleInputProvider.h"

#include "engine/core/Log.h"
#include "engine/input/Input.h"

using namespace engine;

namespace vehicle {

COMPONENT_CODE(CustomMobileVehicleInputProvider)

using PlainButton = CustomMobileVehicleInputProvider::PlainButton;

static bool IsHeld(const PlainButton& button) { return button && button->IsHeld(); }
static bool WasPressed(const PlainButton& button) { return button && button->WasPressed(); }

float CustomMobileVehicleInputProvider::ReadPedal(const Ref<CustomMobileInputButton>& button, float tiltSign) const {
    switch (verticalInputType) {
    case VerticalAxisType::Accelerometer:
        return Clamp01(Input::GetAcceleration().y * tiltSign * tiltSensitivity);
    case VerticalAxisType::Button:
        if (!button) {
            Log::Warning("VerticalAxisType is set to button but buttons have not been assigned.");
            return 0.0f;
        }
        return button->IsHeld() ? button->GetInputValue() : 0.0f;
    case VerticalAxisType::Screen:
        break;
    }
    return 0.0f;
}

float CustomMobileVehicleInputProvider::GetThrottle() { return ReadPedal(throttleButton, 1.0f); }
float CustomMobileVehicleInputProvider::GetBrake() { return ReadPedal(brakeButton, -1.0f); }

float CustomMobileVehicleInputProvider::GetSteering() {
    switch (steeringInputType) {
    case HorizontalAxisType::Accelerometer:
        return Clamp(TiltSteerAxis() * tiltSensitivity, -1.0f, 1.0f);
    case HorizontalAxisType::Button:
        if (!steerLeftButton || !steerRightButton) {
            Log::Warning("HorizontalAxisType is set to button but buttons have not been assigned.");
            return 0.0f;
        }
        return steerLeftButton->IsHeld() ? -1.0f : steerRightButton->IsHeld() ? 1.0f : 0.0f;
    case HorizontalAxisType::SteeringWheel:
        if (!steeringWheel) {
            Log::Warning("HorizontalAxisType is set to SteeringWheel but no Steering Wheel has been assigned.");
            return 0.0f;
        }
        return steeringWheel->GetClampedValue();
    case HorizontalAxisType::Screen:
        break;
    }
    return 0.0f;
}

float CustomMobileVehicleInputProvider::TiltSteerAxis() { return Input::GetAcceleration().x; }

float CustomMobileVehicleInputProvider::GetHandbrake() { return IsHeld(handbrakeButton) ? 1.0f : 0.0f; }
bool CustomMobileVehicleInputProvider::GetEngineStartStop() { return WasPressed(engineStartStopButton); }
bool CustomMobileVehicleInputProvider::GetExtraLights() { return WasPressed(extraLightsButton); }
bool CustomMobileVehicleInputProvider::GetHighBeamLights() { return WasPressed(highBeamLightsButton); }
bool CustomMobileVehicleInputProvider::GetHazardLights() { return WasPressed(hazardLightsButton); }
bool CustomMobileVehicleInputProvider::GetHorn() { return IsHeld(hornButton); }
bool CustomMobileVehicleInputProvider::GetLeftBlinker() { return WasPressed(leftBlinkerButton); }
bool CustomMobileVehicleInputProvider::GetLowBeamLights() { return WasPressed(lowBeamLightsButton); }
bool CustomMobileVehicleInputProvider::GetRightBlinker() { return WasPressed(rightBlinkerButton); }
bool CustomMobileVehicleInputProvider::GetShiftDown() { return WasPressed(shiftDownButton); }
bool CustomMobileVehicleInputProvider::GetShiftUp() { return WasPressed(shiftUpButton); }
bool CustomMobileVehicleInputProvider::GetTrailerAttachDetach() { return WasPressed(trailerAttachDetachButton); }
bool CustomMobileVehicleInputProvider::GetFlipOver() { return WasPressed(flipOverButton); }
bool CustomMobileVehicleInputProvider::GetBoost() { return IsHeld(boostButton); }
bool CustomMobileVehicleInputProvider::GetCruiseControl() { return WasPressed(cruiseControlButton); }

} // namespace vehicle
