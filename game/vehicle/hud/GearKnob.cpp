#include "game/vehicle/hud/GearKnob.h"

using namespace engine;

namespace vehicle {

COMPONENT_CODE(GearKnob)

void GearKnob::SetBus(Ref<VehicleController> bus) {
    _vehicleController = bus;
    ApplyMode();
}

void GearKnob::SetTransmissionMode(bool isAutomatic) {
    _isAutomaticTransmission = isAutomatic;
    ApplyMode();
}

void GearKnob::SetDrivenByItself(bool isDrivenByItself) {
    _isDrivenByItself = isDrivenByItself;
    ApplyMode();
}

void GearKnob::ApplyMode() {
    _gearChangeButton->GetObject().SetActive(!ShiftsByItself());
    if (ShiftsByItself()) {
        SetGearMode(VehicleGearMode::Forward);
    }
    if (_vehicleController) {
        _vehicleController->transmission.directionChange =
            ShiftsByItself() ? DirectionChange::Automatic : DirectionChange::OnlyByCommand;
        // With the knob, each pedal keeps its meaning.
        _vehicleController->input.swapsInReverse = ShiftsByItself();
    }
}

void GearKnob::SetGearMode(VehicleGearMode mode) {
    _vehicleGearMode = mode;
    _gearText->SetText(mode == VehicleGearMode::Forward ? "D" : "R");
}

void GearKnob::GearModeChange() {
    constexpr float rolls = 1.0f; // m/s
    if (!_vehicleController || _vehicleController->GetSpeed() >= rolls) {
        return;
    }
    const bool goesBack = _vehicleGearMode == VehicleGearMode::Forward;
    SetGearMode(goesBack ? VehicleGearMode::Reverse : VehicleGearMode::Forward);
    _vehicleController->transmission.ShiftInto(goesBack ? -1 : 1, true);
}

void GearKnob::EachFrame() {
    constexpr float pressed = 0.1f; // of a pedal
    constexpr float slow = 0.35f;   // m/s
    if (!_vehicleController || ShiftsByItself()) {
        return;
    }
    Transmission& gearbox = _vehicleController->transmission;
    const VehicleInput& input = _vehicleController->input;
    const int gear = gearbox.GetGear();
    if (input.GetRawThrottle() > pressed || input.GetRawBrake() > pressed) {
        if (_vehicleGearMode == VehicleGearMode::Reverse && gear >= 0) {
            gearbox.ShiftInto(-1, true);
        } else if (_vehicleGearMode == VehicleGearMode::Forward && gear <= 0) {
            gearbox.ShiftInto(1, true);
        }
    } else if (gear != 0 && _vehicleController->GetSpeed() < slow) {
        gearbox.ShiftInto(0, true);
    }
}

} // namespace vehicle
