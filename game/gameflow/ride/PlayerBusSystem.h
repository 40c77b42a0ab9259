#pragma once
// PlayerBusSystem: builds the bus of the ride, fits it out and puts it in its place. So far it is always the same bus.

#include "game/gameflow/ride/RideSystem.h"

namespace engine {
class VehicleController;
}

namespace gameflow {

class PlayerBusSystem : public RideSystem {
    COMPONENT(PlayerBusSystem, RideSystem)

public:
    engine::Ref<engine::SceneObject> TruckTransform; // the bus; made at run time

    engine::Ref<engine::VehicleController> GetVehicleController() const;

    engine::Routine SpawnPlayerBusForRun();
    engine::Routine InitializeBusForRun();
    bool TryPlacePlayerBus();
    engine::Routine SettlePlayerBusPhysics();
    engine::Routine InitializeBusEquipmentForRun();
};

} // namespace gameflow
