#pragma once
// WhoIsBeside: whom the bus would touch beside it if it moved to his side, and how far it may drive until then.

#include "game/gameflow/driver/PlaceBesideLane.h"

namespace engine {
class Body;
struct Bounds;
} // namespace engine

namespace gameflow {

class WhoIsAhead;

class WhoIsBeside {
public:
    WhoIsBeside(const OwnBus& bus, const PlaceBesideLane& place, const WhoIsAhead& ahead)
        : _bus(bus), _place(place), _ahead(ahead) {}

    // Each frame. Its own way out leads past those who stand.
    void Look(bool isOnWayOut) { _room = FindRoom(_place.GetWanted(), isOnWayOut); }
    float GetRoom() const { return _room; } // metres; infinite when nobody is in its way
    bool IsFree() const { return _room == engine::infinity; }
    bool StandsSomebodyInItsWay() const; // others there are soon past it

    // Metres, as GetRoom, if it wanted to drive so far beside its lane.
    float FindRoom(float aside, bool ignoresStanding = false) const;
    bool IsLaneFree(float aside) const; // it would fit in there now

private:
    engine::Vector3 FindWayOf(engine::Vector3 other, engine::Vector3 velocity) const;
    float FindTouch(const engine::Bounds& other, engine::Vector3 velocity, float aside) const;
    bool IsCutOff(const engine::Bounds& other, const engine::Body& body) const;

    const OwnBus& _bus;
    const PlaceBesideLane& _place;
    const WhoIsAhead& _ahead;
    float _room = engine::infinity;
};

} // namespace gameflow
