/*
 * Passes plain lookups straight on to the merge system and adds a set of disabled waypoints,
 * together with the roads and lane changes that are closed because of them. Disable and Enable
 * change only that set and raise a serial number. Questions about closures compare the serial and
 * the graph version with those of the last results, and work these out anew if either differs. The
 * results are mutable, so even const methods may write to this object.
 */
#pragma once
// PathSystemService: answers all questions about the merged graph. The merge system has the one there is.

#include "game/traffic/graph/IPathQueryService.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"

#include <set>
#include <unordered_map>
#include <unordered_set>

namespace traffic {

class PathSystemService final : public engine::Object, public IPathQueryService {
public:
    explicit PathSystemService(RuntimePathMergeSystem& pathSystem) : _pathSystem(pathSystem) {}

    const RuntimeWaypoint* TryGetWaypoint(int globalId) const override { return _pathSystem.TryGetWaypoint(globalId); }
    const std::vector<RuntimeWaypointEdge>* TryGetEdges(int globalId) const override {
        return _pathSystem.TryGetEdges(globalId);
    }
    const std::vector<RuntimeLaneLink>* TryGetLaneLinks(int globalId) const override {
        return _pathSystem.TryGetLaneLinks(globalId);
    }
    // Returns whether the waypoint was open before. The id isn't checked against the graph, and
    // the serial grows even if nothing changes, which costs no more than working out the closures
    // once again.
    bool Disable(int globalId) override {
        ++_closureSerial;
        return _disabledWaypoints.insert(globalId).second;
    }
    bool Enable(int globalId) override {
        ++_closureSerial;
        return _disabledWaypoints.erase(globalId) > 0;
    }
    bool IsDisabled(int globalId) const override { return _disabledWaypoints.contains(globalId); }
    bool HasDisabledWaypoints() const override { return !_disabledWaypoints.empty(); }
    int FindClosureAhead(int globalId) const override;
    bool IsDeadEnd(int globalId) const override;
    bool IsLaneChangeClosed(int fromGlobalId, int toGlobalId) const override;
    bool TryGetNearestWaypoint(engine::Vector3 position, float maxDistance, int& globalId, WaypointType typeMask,
                               int blockedTags) const override;

    int GetGraphVersion() const override { return _pathSystem.GetGraphVersion(); }
    // Hands out the merge system's own event, so whoever subscribes here is subscribed there.
    engine::Event<>& RuntimePathRefreshCompleted() override { return _pathSystem.RuntimePathRefreshCompleted; }
    int GetTotalWaypointCount() const override { return _pathSystem.GetWaypointCount(); }

    bool TryFindPath(int fromWaypointId, int toWaypointId, std::vector<RoutePathStep>& route,
                     const RouteOptions& options) const override;
    bool TryGetRandomNextWaypoint(int fromGlobalId, int& nextGlobalId, std::optional<int> blockedTags,
                                  int allowedTags) const override;
    bool TryFillRandomPathFromWaypoint(int startWaypointId, int minPathLength, int maxPathLength,
                                       std::vector<int>& path, std::optional<int> blockedTags,
                                       int allowedTags) const override;

    bool TryGetAdjacentLaneWaypoint(int fromGlobalId, LaneSide side, int& laneGlobalId) const override;
    int GetWaypointsInRadius(engine::Vector3 center, float radius, std::vector<int>& results,
                             const WaypointFilter& filter) const override;
    bool TryGetRandomWaypointInRadius(engine::Vector3 center, float radius, int& globalId,
                                      const WaypointFilter& filter) const override;
    std::vector<int> GetAllWaypointsWithTags(int tagMask) const override;

private:
    bool IsOpen(int globalId, int blockedTags, int allowedTags) const;

    RuntimePathMergeSystem& _pathSystem; // owns this
    // Has to run before either table of closures is read; FindClosureAhead and IsLaneChangeClosed
    // see to it.
    void RefreshClosures() const;
    void FindClosedRoads() const;
    void FindClosedLaneChanges() const;
    std::vector<int> FollowLane(int globalId, float distance) const;

    std::unordered_set<int> _disabledWaypoints;
    // The size of the set wouldn't do instead: closing one waypoint and opening another leaves it
    // the same.
    int _closureSerial = 0; // grows with each change of these
    // Worked out when it is first asked for after a change.
    mutable std::unordered_map<int, int> _closedRoads; // with the closure at the end of each
    // Pairs of from and to, so a change can be closed one way and open the other. A set, since the
    // standard library has no hash for pairs.
    mutable std::set<std::pair<int, int>> _closedLaneChanges;
    // The serial starts at 0 and only grows, so -1 matches nothing and the first question that
    // needs the tables fills them.
    mutable std::pair<int, int> _closuresFor{-1, -1}; // graph version, closure serial
};

} // namespace traffic
