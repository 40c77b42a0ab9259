/*
 * Holds whether the door is open and whether waiting was skipped, and passes button presses and
 * engine events on as events of its own.
 */
#include "game/vehicle/passengers/PassengerModuleWrapper.h"

#include "engine/core/Log.h"
#include "engine/vehicle/VehicleController.h"

#include <utility>

namespace vehicle {

COMPONENT_CODE(PassengerModuleWrapper)

void PassengerModuleWrapper::WhenCreated() {
    _vehicleController = GetComponentInParents<engine::VehicleController>(true);
    if (!_vehicleController) {
        // The buttons work without a controller; only the engine events are missing.
        engine::Log::Error("VehicleController not found in PassengerModuleWrapper.");
        return;
    }
    _vehicleController->engine.OnStarted.Add(this, &PassengerModuleWrapper::HandleEngineStarted);
    _vehicleController->engine.OnStopped.Add(this, &PassengerModuleWrapper::HandleEngineStopped);
}

void PassengerModuleWrapper::OnDoorBtnClicked() {
    _doorState = !_doorState;
    if (_doorState) {
        _isSkipped = false;
        OnOpenDoor.Raise();
    } else {
        OnCloseDoor.Raise();
    }
}

void PassengerModuleWrapper::OnSkipButtonClicked() {
    // A press at a shut door doesn't reach the exchange and so doesn't use up the skip; the next
    // opening allows it again.
    if (_doorState && !std::exchange(_isSkipped, true)) {
        OnSkipButtonClickedAction.Raise();
    }
}

} // namespace vehicle
