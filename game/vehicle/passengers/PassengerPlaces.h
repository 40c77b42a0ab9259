#pragma once
// PassengerPlaces: the inside of a bus for who boards it, in the bus's own space. The floor below a seat lies
// `seatHeight` lower.

#include "engine/scene/Component.h"
#include "game/world/builders/BusDesign.h"

#include <vector>

namespace vehicle {

class PassengerPlaces : public engine::Component {
    COMPONENT(PassengerPlaces, Component)

public:
    static constexpr float seatHeight = 0.49f;

    float floor = 0.86f;
    std::vector<engine::Vector3> seats;      // looking forward; row by row from the back
    std::vector<world::BusDoorway> doorways; // the front one first, with the treads of their stairs

    FIELDS(floor, seats, doorways)
};

} // namespace vehicle
