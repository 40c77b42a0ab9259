#include "game/vehicle/PlayerVehicleManager.h"

#include "engine/vehicle/VehicleModules.h"
#include "game/cameras/CameraAngles.h"
#include "game/vehicle/VehicleCameraLODController.h"

namespace vehicle {

COMPONENT_CODE(PlayerVehicleManager)

engine::Ref<engine::VehicleController> PlayerVehicleManager::GetPhysicsController() {
    if (!_physicsController) {
        _physicsController = GetComponent<engine::VehicleController>();
    }
    return _physicsController;
}

void PlayerVehicleManager::UpdateTruckValues(const EngineValues& engineValues,
                                             const TransmissionValue& transmissionValue,
                                             float fuelConsumptionMultiplier, float tankCapacity) {
    const engine::Ref<engine::VehicleController> controller = GetPhysicsController();
    engineValues.Apply(controller->engine);
    transmissionValue.Apply(controller->transmission);
    if (const engine::Ref<engine::FuelTank> tank = controller->GetComponent<engine::FuelTank>()) {
        tank->capacity = tankCapacity;
        tank->consumptionMultiplier = fuelConsumptionMultiplier;
    }
}

} // namespace vehicle
