#pragma once
// TightPlaces: when to plan a way past somebody by whom no lane leads, at walking pace and over the verge if need be.
// TightPass finds that way.

#include "game/ai_vehicles/brain/DriverPart.h"

namespace ai_vehicles {

class LaneChange;
class Leads;
class OwnRoute;
class PassGeometry;
class Recovery;
class RoomBeside;
class RoutePlanner;
class TightPass;

class TightPlaces : public DriverPart {
public:
    TightPlaces(OwnVehicle& own, OwnRoute& route, TightPass& tightPass, Leads& leads, PassGeometry& passes,
                RoomBeside& room, RoutePlanner& planner, LaneChange& laneChange, Recovery& recovery)
        : DriverPart(own), _route(route), _tightPass(tightPass), _leads(leads), _passes(passes), _room(room),
          _planner(planner), _laneChange(laneChange), _recovery(recovery) {}

    void Reset() { _tightPassRetryAt = _shutInARow = 0; } // for another life

    // --- As a manoeuvre ---

    bool TightPassWanted() const;
    void BeginTightPass();
    bool TickTightPass(); // whether it goes on
    void EndTightPass();

    // --- In each tick ---

    void FollowTightPass();
    void KeepClearOfTightPasses(); // of others

private:
    bool IsShutOffBy(const PerceptionHit& lead) const;
    bool IsStuckBesideLead() const;
    const Ref<Body>& GetObstacle() const;

    OwnRoute& _route;
    TightPass& _tightPass;
    Leads& _leads;
    PassGeometry& _passes;
    RoomBeside& _room;
    RoutePlanner& _planner;
    LaneChange& _laneChange;
    Recovery& _recovery;

    double _tightPassRetryAt = 0.0;
    int _shutInARow = 0; // how often it has found no way
};

} // namespace ai_vehicles
