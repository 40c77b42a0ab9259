#pragma once
// PassengerNeeds: how hungry those aboard a bus are, and how much they need a stop: 0..1, on average.

#include "engine/core/Fields.h"

namespace vehicle {
class BusPassengerBridgeBase;
}

namespace people {

struct PassengerNeeds {
    float hunger = 0.0f;
    float restroom = 0.0f; // of those who use rest stops; 0 when they are few
    RECORD(PassengerNeeds, hunger, restroom)

    static PassengerNeeds Measure(const vehicle::BusPassengerBridgeBase& bus);
    // All aboard feel as much worse or better as it takes to be so on average.
    void ApplyTo(const vehicle::BusPassengerBridgeBase& bus) const;
    // After a rest, in which also those ate who stayed in their seats.
    static void Satisfy(const vehicle::BusPassengerBridgeBase& bus);
};

} // namespace people
