#include "game/cameras/SimVehicleSignals.h"

#include "engine/vehicle/VehicleController.h"
#include "game/cameras/SimCameraTarget.h"
#include "game/foundation/logging/GameDebug.h"

#include <algorithm>

using namespace engine;

namespace cameras {

COMPONENT_CODE(SimManualVehicleSignals)
COMPONENT_CODE(DrivetrainSignals)

SimVehicleSignals& SimVehicleSignals::Null() {
    static SimVehicleSignals parked;
    return parked;
}

void SimManualVehicleSignals::WhenCreated() {
    const Ref<SimCameraTarget> target = GetComponent<SimCameraTarget>();
    if (_claimTargetOnAwake && target) {
        target->TryClaimSignals(this);
    }
}

void DrivetrainSignals::WhenCreated() {
    if (!_vehicleController) {
        _vehicleController = GetComponentInChildren<VehicleController>();
    }
    if (!_vehicleController) {
        foundation::GameDebug::LogError("[DrivetrainSignals] No vehicle on '" + GetObject().GetName() +
                                        "'. The camera will treat this vehicle as permanently parked.");
        return;
    }
    if (const Ref<SimCameraTarget> target = GetComponent<SimCameraTarget>()) {
        target->TryClaimSignals(this);
    }
}

float DrivetrainSignals::GetSpeed() const {
    const float speed = _vehicleController ? _vehicleController->GetSpeed() : 0.0f;
    return speed < _movingThreshold ? 0.0f : speed;
}

int DrivetrainSignals::GetGear() const { return _vehicleController ? _vehicleController->transmission.GetGear() : 0; }

bool DrivetrainSignals::IsShifting() const {
    return _vehicleController && _vehicleController->transmission.IsShifting();
}

bool DrivetrainSignals::IsGrounded() const {
    return _vehicleController &&
           std::ranges::all_of(_vehicleController->GetWheels(),
                               [](const Ref<VehicleWheel>& wheel) { return wheel && wheel->IsGrounded(); });
}

float DrivetrainSignals::GetThrottle() const {
    return _vehicleController ? Clamp01(_vehicleController->input.GetThrottle()) : 0.0f;
}

} // namespace cameras
