#pragma once
// Orders: where others send the vehicle: a route, a destination, a stop at a stand, the way out of a bay in reverse.

#include "game/ai_vehicles/agendas/AgendaRecords.h"
#include "game/ai_vehicles/brain/DriverPart.h"

namespace ai_vehicles {

class OwnRoute;
class RoutePlanner;

class Orders : public DriverPart {
public:
    Orders(OwnVehicle& own, OwnRoute& route, RoutePlanner& planner)
        : DriverPart(own), _route(route), _planner(planner) {}

    bool SeedRoute(int startWaypoint); // where it was put on the road
    bool SetRoute(const std::vector<int>& waypoints);
    bool SetDestination(int waypoint, bool allowLaneChanges);
    bool StopAndHold(const StopRequest& request);
    void ReleaseHold();
    bool ReverseExit(const ReverseRequest& request);
    void AnnounceDeparture(); // from a stop: it signals from now on
    void RequestDespawn() { _bb.Agenda.DespawnRequested = true; }

    NodeStatus AgendaConstraints();
    LaneSide GetHaltSide() const; // Unknown when it isn't about to halt or to leave

private:
    void TickAgendaHold(AgendaState& agenda);
    void TickAgendaReverse(AgendaState& agenda);
    void EndReverseExit(AgendaState& agenda, bool isOut, bool hasMoved);
    void RestartProgress();

    OwnRoute& _route;
    RoutePlanner& _planner;
};

} // namespace ai_vehicles
