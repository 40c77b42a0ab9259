#pragma once
// VehicleParade: for developers, "vehicles.drive" in the scene "vehicles": one of each kind drives round and round
// before the camera, so that one sees how they lean, steer, brake and blink.

#include "game/ai_vehicles/physics/PhysicsVehicleController.h"

namespace ai_vehicles {

class VehicleParade : public engine::Component {
    COMPONENT(VehicleParade, Component)

public:
    static void Begin();

private:
    struct Guest {
        engine::Ref<PhysicsVehicleController> vehicle;
        std::size_t next = 0; // place on the round
    };

    void WhenStarted();
    void SendOn(Guest& guest);

    std::vector<engine::Vector3> _round;
    std::vector<Guest> _guests;
};

} // namespace ai_vehicles
