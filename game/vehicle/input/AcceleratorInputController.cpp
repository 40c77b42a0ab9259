#include "game/vehicle/input/AcceleratorInputController.h"

namespace vehicle {

COMPONENT_CODE(AcceleratorInputController)

engine::Ref<CustomMobileInputButton> AcceleratorInputController::GetButton() {
    if (!_button) {
        _button = GetComponent<CustomMobileInputButton>();
    }
    return _button;
}

void AcceleratorInputController::SetCurrentGear(int gear) {
    if (gear != _currentGear) {
        GetButton()->ResetInput();
        _currentGear = gear;
    }
}

void AcceleratorInputController::ManagedUpdate(float) {
    if (_vehicleController) {
        SetCurrentGear(_vehicleController->transmission.GetGear());
    }
}

} // namespace vehicle
