#pragma once
// OwnRoute: the route as it lies ahead: its waypoints, the road there, and where a place lies beside it. RoutePlanner
// lays it down.

#include "game/ai_vehicles/brain/DriverPart.h"
#include "game/traffic/graph/IPathQueryService.h"

#include <algorithm>
#include <span>

namespace ai_vehicles {

class OwnRoute : public DriverPart {
public:
    explicit OwnRoute(OwnVehicle& own) : DriverPart(own) {}

    // --- Its waypoints ---

    const std::vector<int>& GetWaypoints() const { return _bb.Route.Waypoints; }
    int GetIndex() const { return _bb.Route.Index; } // of the waypoint that it heads for
    void SetIndex(int index) { _bb.Route.Index = index; }
    int GetCurrentWaypoint() const;
    Vector3 WaypointPos(int index) const; // the vehicle's own place when there is none
    Vector3 GetEnd() const { return WaypointPos(static_cast<int>(GetWaypoints().size()) - 1); }
    int FindLineBeforeEnd() const; // by index: of the junction in which it ends; -1 when it ends elsewhere
    bool RemainingRouteContains(int waypoint) const;
    bool IsRouteEndWithin(float distance) const;
    // Calls `visit` with the index of each waypoint ahead, and the metres to it, until that returns false.
    template <class Visit>
    void WalkAhead(Visit&& visit) const;
    void AimAtRoute(); // at the waypoint that it heads for, and the one after it
    bool TargetIsBehind() const;
    Vector3 GetLaneForward() const; // from the target to the next one

    bool HasDestination() const { return _bb.Route.Destination >= 0; }
    int GetDestination() const { return _bb.Route.Destination; }
    bool AtGoal() const { return HasDestination() && _bb.Route.ArrivalAnnounced; }
    bool AtDeadEnd() const { return _bb.Route.Complete && !HasDestination(); }
    bool OnClosureLeg() const { return _bb.Closure.Goal >= 0; } // round a closed lane, for a goal of its own
    int ClosureBlockedTags() const { return OnClosureLeg() ? _settings.defaultBlockedMask : 0; }
    bool LaneStepAhead() const;
    bool HasLandingWithin(int first, int last) const; // a lane step, by index, both included

    // --- The road graph ---

    bool EnsureQuery(); // false when there is none
    const Ref<traffic::IPathQueryService>& GetQuery() const { return _query; }
    bool GraphChanged(); // since the route was laid
    void NoteNewRoute();
    int GetSerial() const { return _routeInstallSerial; } // grows with each new route
    float AheadOf(int waypoint) const;                    // metres; -infinity for none
    Vector3 WaypointForward(int waypoint, Vector3 fallback) const;
    bool FacesAgainstBody(int waypoint) const;
    bool NodeDisabled(int waypoint) const;
    bool NodeClosed(int waypoint) const;                                        // for this vehicle
    std::span<const traffic::RuntimeWaypointEdge> GetEdges(int waypoint) const; // empty for none
    bool IsTravelEdge(int from, int to) const;
    int StraightestSuccessor(int waypoint, int back, Vector3 direction) const;
    static bool HasControlAt(int waypoint); // a light, a crossing or a line to give way
    bool HasControlBefore(int waypoint) const;

    // --- Along it and beside it ---

    bool RoutePointAhead(float distance, Vector3& point, Vector3& direction) const;
    bool FindRouteBeside(Vector3 place, float& ahead, Vector3& line, Vector3& way) const;
    float BesideRoute(Vector3 point) const;
    bool OwnRouteNear(Vector3 point) const;
    bool InOpposingHalf() const;
    bool TryGetTravelHalfWidths(int index, float& left, float& right) const; // of the road, as it drives
    float GetOncomingWidth(int index, LaneSide side) const;
    bool IsOnNarrowRoad() const; // with one lane for each way

private:
    Ref<traffic::IPathQueryService> _query;
    std::int64_t _queryFrame = -1; // in which it was fetched
    int _routeGraphVersion = -1;   // for which the route was made
    int _routeInstallSerial = 0;
};

template <class Visit>
void OwnRoute::WalkAhead(Visit&& visit) const {
    Vector3 last = _own.GetPosition();
    float walked = 0;
    for (int i = std::max(GetIndex(), 0); i < static_cast<int>(GetWaypoints().size()); ++i) {
        const Vector3 place = WaypointPos(i);
        walked += Distance(last, place);
        last = place;
        if (!visit(i, walked)) {
            return;
        }
    }
}

} // namespace ai_vehicles
