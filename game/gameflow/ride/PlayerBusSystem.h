#pragma once
// PlayerBusSystem: builds the bus of the ride, fits it out and puts it in its place. A ride that names no bus gets one
// that is lent.

#include "engine/maths/Shapes.h"
#include "game/gameflow/ride/RideSystem.h"

namespace engine {
class VehicleController;
}
namespace world {
struct Bus;
}

namespace gameflow {

class PlayerBusSystem : public RideSystem {
    COMPONENT(PlayerBusSystem, RideSystem)

public:
    engine::Ref<engine::SceneObject> TruckTransform; // the bus; made at run time
    engine::Ref<engine::SceneObject> PlayerDriver;   // at its wheel; made at run time
    engine::Bounds bounds;                           // of the bus, in its own space, without mirrors; made at run time

    engine::Ref<engine::VehicleController> GetVehicleController() const;

    // The places of the ride camera's views on a bus, by its shape.
    static void AddViews(const world::Bus& bus);

    engine::Routine SpawnPlayerBusForRun();
    void InitializeBusForRun();
    void PlacePlayerBus(engine::Vector3 position, engine::Quaternion rotation); // on the ground there
    engine::Routine SettlePlayerBusPhysics();
    // What the driver sees: the seconds that he has, and how warm it is outside.
    void InitializeBusEquipmentForRun(float allowedTime, float temperature);

protected:
    void Keep(CheckPointSaveDataItem& left) const override;
    void Resume(const CheckPointSaveDataItem& left) override;

private:
    void FillTank() const;
    void SpawnDriver(const world::Bus& bus);
};

} // namespace gameflow
