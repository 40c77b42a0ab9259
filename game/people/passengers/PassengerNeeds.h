#pragma once
// PassengerNeeds: how hungry those aboard a bus are, and how much they need a stop: 0..1, on average.

#include "engine/core/Fields.h"

namespace vehicle {
class BusPassengerBridgeBase;
}

namespace people {

struct PassengerNeeds {
    float hunger = 0.0f;
    float restroom = 0.0f; // of those who use rest stops
    RECORD(PassengerNeeds, hunger, restroom)

    static PassengerNeeds Measure(const vehicle::BusPassengerBridgeBase& bus);
    // Those who use the next rest stop: a few who got in after the last one keep quiet among the others.
    static bool DoManyWantStop(const vehicle::BusPassengerBridgeBase& bus);
    // All aboard feel as much worse or better as it takes to be so on average.
    void ApplyTo(const vehicle::BusPassengerBridgeBase& bus) const;
    // After a rest, in which also those ate who stayed in their seats.
    static void Satisfy(const vehicle::BusPassengerBridgeBase& bus);
};

} // namespace people
