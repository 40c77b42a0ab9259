#pragma once
// PlayerVehicleManager: the player's bus as the rest of the game knows it.

#include "engine/vehicle/VehicleController.h"
#include "game/vehicle/PowertrainValues.h"

namespace cameras {
class CameraAngles;
}

namespace vehicle {

class VehicleCameraLODController;

class PlayerVehicleManager : public engine::Component {
    COMPONENT(PlayerVehicleManager, Component)

public:
    engine::Ref<cameras::CameraAngles> cameraAngles;
    engine::Ref<VehicleCameraLODController> cameraLODController;

    // Found on the same object when it isn't set.
    engine::Ref<engine::VehicleController> GetPhysicsController();

    // Gives the bus its engine, its gearbox and its tank. How full the tank is stays as it is.
    void UpdateTruckValues(const EngineValues& engineValues, const TransmissionValue& transmissionValue,
                           float fuelConsumptionMultiplier, float tankCapacity);

    FIELDS(cameraAngles, cameraLODController)

private:
    engine::Ref<engine::VehicleController> _physicsController;
};

} // namespace vehicle
