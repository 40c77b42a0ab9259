#pragma once
// IPathQueryService: the road graph for all who drive, walk or lead: the nearest waypoint, what leads on from it, and
// the way to another one.
//
//   int here, there;
//   std::vector<RoutePathStep> route;
//   if (roads->TryGetNearestWaypoint(bus, 100, here, WaypointType::Vehicle) && ... &&
//       roads->TryFindPath(here, there, route, {.includeLaneChanges = true})) ...
//
// The graph changes as tiles come and go: compare GetGraphVersion, or listen to RuntimePathRefreshCompleted. Ids of a
// path that is gone may soon name other waypoints. Main thread only.

#include "engine/core/Event.h"
#include "game/traffic/graph/RuntimeWaypoint.h"

#include <optional>
#include <vector>

namespace traffic {

// What a search for ways lets through. The default is what most vehicles may use.
struct RouteOptions {
    bool includeLaneChanges = false;
    float laneChangeCost = 50.0f;        // metres
    bool keepsToKerb = false;            // as drivers should, and leaves a lane in time that is closed ahead
    std::optional<int> blockedTags = {}; // else those that the waypoint system blocks by default
    int allowedTags = 0;                 // waypoints need one of them; 0 asks for none
    int avoidedTags = 0;                 // entering one of these counts as 400 m more
    WaypointType typeMask = WaypointType::All;
    float maxCost = engine::infinity; // metres, times the tags' factors
};

// Which waypoints a query looks at; 0 tags are all of them.
struct WaypointFilter {
    WaypointType typeMask = WaypointType::All;
    int tagsMask = 0;  // one of these
    int agentMask = 0; // open to one of these
};

// Waypoints one by one, and closing them.
class IPathSystem {
public:
    // Null when there is none. Good until the graph changes.
    virtual const RuntimeWaypoint* TryGetWaypoint(int globalId) const = 0;
    virtual const std::vector<RuntimeWaypointEdge>* TryGetEdges(int globalId) const = 0;
    virtual const std::vector<RuntimeLaneLink>* TryGetLaneLinks(int globalId) const = 0;

    // Routes and random walks don't enter a disabled waypoint, as before a closed gate. True when that changed it.
    virtual bool Disable(int globalId) = 0;
    virtual bool Enable(int globalId) = 0;
    virtual bool IsDisabled(int globalId) const = 0;
    virtual bool HasDisabledWaypoints() const = 0;
    // Whoever drives on from here comes to a disabled one, whichever way he takes: to this one, or none.
    virtual int FindClosureAhead(int globalId) const = 0;
    bool LeadsToClosure(int globalId) const { return FindClosureAhead(globalId) != noWaypoint; }
    // The same, and no lane beside leads out of it: nobody has anything to do there.
    virtual bool IsDeadEnd(int globalId) const = 0;
    // Whether a link between two lanes leads past barriers that stand across both.
    virtual bool IsLaneChangeClosed(int fromGlobalId, int toGlobalId) const = 0;

    // Of the type, without any of the blocked tags.
    virtual bool TryGetNearestWaypoint(engine::Vector3 position, float maxDistance, int& globalId,
                                       WaypointType typeMask = WaypointType::All, int blockedTags = 0) const = 0;

protected:
    ~IPathSystem() = default;
};

class IPathQueryService : public IPathSystem {
public:
    virtual int GetGraphVersion() const = 0;
    virtual engine::Event<>& RuntimePathRefreshCompleted() = 0;
    virtual int GetTotalWaypointCount() const = 0;

    // Fills the list with the whole way, both ends included; leaves it empty when there is none.
    virtual bool TryFindPath(int fromWaypointId, int toWaypointId, std::vector<RoutePathStep>& route,
                             const RouteOptions& options = {}) const = 0;

    // Any waypoint that leads on from here, but not back to it.
    virtual bool TryGetRandomNextWaypoint(int fromGlobalId, int& nextGlobalId, std::optional<int> blockedTags = {},
                                          int allowedTags = 0) const = 0;
    // A walk without turning back, of a length between both. It may end earlier, where nothing leads on; true when it
    // has two waypoints at least.
    virtual bool TryFillRandomPathFromWaypoint(int startWaypointId, int minPathLength, int maxPathLength,
                                               std::vector<int>& path, std::optional<int> blockedTags = {},
                                               int allowedTags = 0) const = 0;

    // The lane beside; either one for `Unknown`.
    virtual bool TryGetAdjacentLaneWaypoint(int fromGlobalId, LaneSide side, int& laneGlobalId) const = 0;
    // To which one comes who stays in his lane. Where it forks, the way that was laid first; none at its end.
    int GetNextInLane(int globalId) const {
        const std::vector<RuntimeWaypointEdge>* edges = TryGetEdges(globalId);
        return edges && !edges->empty() ? edges->front().toGlobalId : noWaypoint;
    }

    virtual int GetWaypointsInRadius(engine::Vector3 center, float radius, std::vector<int>& results,
                                     const WaypointFilter& filter = {}) const = 0;
    virtual bool TryGetRandomWaypointInRadius(engine::Vector3 center, float radius, int& globalId,
                                              const WaypointFilter& filter = {}) const = 0;
    virtual std::vector<int> GetAllWaypointsWithTags(int tagMask) const = 0;

    // False for a waypoint that isn't there.
    bool TryGetWaypointPosition(int globalId, engine::Vector3& position) const {
        return Read(globalId, &RuntimeWaypoint::worldPosition, position);
    }
    bool TryGetWaypointTags(int globalId, int& tags) const { return Read(globalId, &RuntimeWaypoint::tags, tags); }
    bool TryGetWaypointSpeedLimit(int globalId, int& kmh) const {
        return Read(globalId, &RuntimeWaypoint::speedLimitKmh, kmh);
    }
    bool TryGetWaypointType(int globalId, WaypointType& waypointType) const {
        return Read(globalId, &RuntimeWaypoint::waypointType, waypointType);
    }
    // False without a width, too.
    bool TryGetHalfWidths(int globalId, float& left, float& right) const {
        return Read(globalId, &RuntimeWaypoint::halfWidthLeft, left) &&
               Read(globalId, &RuntimeWaypoint::halfWidthRight, right) && (left > 0 || right > 0);
    }

protected:
    ~IPathQueryService() = default;

private:
    template <class T>
    bool Read(int globalId, T RuntimeWaypoint::* field, T& value) const {
        const RuntimeWaypoint* waypoint = TryGetWaypoint(globalId);
        value = waypoint ? waypoint->*field : T{};
        return waypoint != nullptr;
    }
};

} // namespace traffic
