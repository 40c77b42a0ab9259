#pragma once
// RoadBeside: how far the road reaches beside the lane of the bus, and which other lanes there are.

#include "game/gameflow/driver/PlaceBesideLane.h"

namespace gameflow {

class RoadBeside {
public:
    RoadBeside(const OwnBus& bus, const PlaceBesideLane& place) : _bus(bus), _place(place) {}

    // A bus that gets so far aside stays on the road for so many metres.
    bool IsRoad(float aside, float length) const;
    // An open one that leads the same way so far beside its own; across a junction, too.
    bool HasLane(float ahead, float aside) const;
    // Metres that must be free besides, so far beside its lane: others may come along there.
    float GetRoomForOncoming(float aside, float ahead) const;
    // No other way leads across its own until it is in the other lane.
    bool IsAwayFromJunctions() const;
    // Its way soon changes to the lane so far beside its own: whoever keeps to that one gets onto the way, and in its
    // own off it. Two that become one both lead there.
    bool ChangesTo(float aside) const;

private:
    const OwnBus& _bus;
    const PlaceBesideLane& _place;
};

} // namespace gameflow
