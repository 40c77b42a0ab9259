#pragma once
// TrailerChoice: lets only some copies of a template tow the trailer that it was built with.

#include "game/ai_vehicles/physics/PhysicsVehicleController.h"

namespace ai_vehicles {

class TrailerChoice : public engine::Component {
    COMPONENT(TrailerChoice, Component)

public:
    float share = 0.15f; // of all copies
    FIELDS(share)

private:
    void WhenCreated();
};

} // namespace ai_vehicles
