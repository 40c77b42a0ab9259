#pragma once
// PlayerVehicleManager: the player's bus as the rest of the game knows it.

#include "engine/vehicle/VehicleController.h"
#include "game/vehicle/PowertrainValues.h"

namespace vehicle {

class PlayerVehicleManager : public engine::Component {
    COMPONENT(PlayerVehicleManager, Component)

public:
    // Found on the same object when it isn't set.
    engine::Ref<engine::VehicleController> GetPhysicsController();

    // Gives the bus its engine, its gearbox and its tank. How full the tank is stays as it is.
    void UpdateTruckValues(const EngineValues& engineValues, const TransmissionValue& transmissionValue,
                           float fuelConsumptionMultiplier, float tankCapacity);

private:
    engine::Ref<engine::VehicleController> _physicsController;
};

} // namespace vehicle
