#pragma once
// RoutePlanner: where the vehicle goes: how it finds a road, follows its route and lets it grow, and the way to a
// destination. Without one it walks through the graph at random.
//
// Some waypoints of a way are reached by a change of lane, a hop; it is moved to where the body fits through.

#include "engine/core/Event.h"
#include "game/ai_vehicles/agendas/AgendaRecords.h"
#include "game/ai_vehicles/brain/DriverPart.h"
#include "game/traffic/graph/IPathQueryService.h"

namespace ai_vehicles {

class Footprint;
class JunctionRules;
class OwnRoute;
class TightPass;

class RoutePlanner : public DriverPart {
public:
    RoutePlanner(OwnVehicle& own, OwnRoute& route, Footprint& footprint, TightPass& tightPass,
                 JunctionRules& junctions);

    void Reset(); // for another life

    engine::Event<> DestinationReached;
    engine::Event<int /*waypoint*/> WaypointReached;
    engine::Event<const AgendaEvent&> AgendaEventRaised;
    void RaiseWaypointReached(int waypoint);
    void RaiseAgendaEvent(const AgendaEvent& event);

    // --- A route ---

    NodeStatus NeedsRoute();
    NodeStatus AcquireRoute();
    bool PlanTo(int destination, bool allowLaneChanges, int startOverride = noWaypoint);
    void PlaceHopsClear();
    void ClearDestination();
    // Nothing leads to where it was about to turn off: it drives straight on. Whoever has sent it there hears of it,
    // and may send it somewhere else.
    void GiveUpTurning();
    int FirstIndexAhead() const;
    // Ends a halt or an exit in reverse that doesn't lie on the new route.
    void SupersedeManoeuvresForNewRoute();
    bool WantsDespawn() const;

    // --- Along it ---

    NodeStatus ReachedTarget();
    NodeStatus AdvanceOrLoop();
    void ExtendRoute();
    bool RefreshRouteTarget(); // whether there is a waypoint ahead that it can reach

private:
    NodeStatus FailAcquire();
    void LoseRoad();
    int StartWaypointAheadOf(int start) const;
    int ClosureSafeStart() const;
    int OpenStartFrom(int waypoint) const;
    int OpenLaneBeside(int waypoint) const;
    void CancelAgendaManoeuvres();
    void ReplanAfterMissedLaneStep();
    bool TryReplanPastMissedHop(int destination);

    // Where to change lane
    bool TryShiftHop(int index, LaneSide side, bool settle);
    bool TryShiftHopEarlier(int index, LaneSide side, int by, bool settle);
    bool TryShiftHopLater(int index, LaneSide side, int by, bool settle);
    bool LaneChain(int from, int to, int count, std::vector<int>& chain) const;
    bool StraightChain(int from, int count, std::vector<int>& chain) const;
    int OpenSuccessorToward(int waypoint, int target) const;

    OwnRoute& _route;
    Footprint& _footprint;
    TightPass& _tightPass;
    JunctionRules& _junctions;

    int _hopsPlacedSerial = -1; // of the route whose hops were placed last

    // Used again and again, so that a tick allocates nothing
    std::vector<traffic::RoutePathStep> _planScratch;
    std::vector<int> _routeScratch;
    std::vector<int> _pathScratch;
    std::vector<int> _shiftChain;
};

} // namespace ai_vehicles
