#pragma once
// TestVehicleController: a bus with all that its driver has, on ground that lies there, and no ride around it: HUD,
// cameras, the way on the road, and the papers of toll plazas and weighbridges. "ride.visit" and "ride.look" know it,
// too.
//
//   const Ref<TestVehicleController> drive = co_await TestVehicleController::Begin("toll-road", 380);

#include "engine/scene/Routine.h"
#include "engine/vehicle/VehicleController.h"

#include <string>

namespace facilities {
class TollMenu;
class WeightTollController;
} // namespace facilities
namespace traffic {
class GPSController;
}
namespace vehicle {
class HUDController;
}

namespace devtools {

class TestVehicleController : public engine::Component {
    COMPONENT(TestVehicleController, Component)

public:
    static void RegisterScene();

    // On a tile of the scene "tiles", so many metres along its road. Without a tile it stands at the world's origin.
    static engine::Task<engine::Ref<TestVehicleController>> Begin(std::string tile = "", float metres = 0.0f);

    bool turnOnVehicle = true; // its object, when that is switched off
    engine::Ref<engine::VehicleController> vehicleController;
    engine::Ref<vehicle::HUDController> hudController;
    engine::Ref<traffic::GPSController> gps;
    engine::Ref<facilities::TollMenu> tollMenu;
    engine::Ref<facilities::WeightTollController> weighbridges;
    FIELDS(turnOnVehicle, vehicleController, hudController, gps, tollMenu, weighbridges)

private:
    void WhenStarted();
};

} // namespace devtools
