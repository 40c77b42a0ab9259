#pragma once
// WhoComesFirst: where the bus lets others go first: where their lane ends in its own, and in hairpins, which are too
// narrow for two long vehicles.

#include "game/gameflow/driver/PlaceBesideLane.h"

namespace engine {
class Body;
}

namespace gameflow {

class WhoComesFirst {
public:
    WhoComesFirst(const OwnBus& bus, const PlaceBesideLane& place) : _bus(bus), _place(place) {}

    // Metres along the way, for the middle of the bus; infinite when it goes first.
    float FindMerge() const;
    float FindMeeting() const; // in a hairpin

private:
    float FindRoomTo(const engine::Body& other) const;
    float GetTimeTo(float room) const;

    const OwnBus& _bus;
    const PlaceBesideLane& _place;
};

} // namespace gameflow
