#pragma once
// BusWallSlideInstaller: makes the body of the player's bus fit for walls: smooth, so that it glances off, springy
// where a rail is, too, and ready to slide along whatever stands on the layer of walls.

#include "engine/vehicle/VehicleController.h"

namespace vehicle {

class BusWallSlideInstaller {
public:
    static constexpr float separationSpeed = 2.5f; // m/s at which the bus leaves a wall that it is stuck in

    static void ConfigurePlayerBus(engine::VehicleController& bus);
};

} // namespace vehicle
