/*
 * Finds a route with an A* search, which takes waypoints in the order of their cost so far plus
 * the straight distance to the goal. TryFindPath empties the result and makes a new Search for
 * each call, as Run doesn't clear what an earlier run has left. Run takes the best open waypoint,
 * GoOn offers its edges and lane changes to Reach, and Reach prices them and queues what is new or
 * has become cheaper. When the goal itself comes up, CollectRoute goes back from it to the start.
 */
#include "game/traffic/graph/MergedGraphPathfinder.h"

#include "game/traffic/graph/WaypointSystemDefinition.h"

#include <algorithm>
#include <queue>
#include <unordered_map>

namespace traffic {

using engine::Vector3;

namespace {

class Search {
public:
    Search(const IPathSystem& graph, const RouteOptions& options)
        : _graph(graph), _options(options),
          _blockedTags(options.blockedTags.value_or(WaypointSystemRegistry::GetDefaultBlockedTags())),
          _laneChangeCost(std::max(options.laneChangeCost, 0.0f)) {}

    bool Run(int startId, int goalId, std::vector<RoutePathStep>& into) {
        const RuntimeWaypoint* start = _graph.TryGetWaypoint(startId);
        const RuntimeWaypoint* goal = _graph.TryGetWaypoint(goalId);
        // A goal that isn't open is refused at once; Reach would turn it down anyway, but only
        // after the search had gone through all it can reach. Of the start only the type counts.
        if (!start || !goal || !IsOpen(*goal) || !Matches(_options.typeMask, start->waypointType)) {
            return false;
        }
        _goal = goal->worldPosition;
        _reached[startId] = {.waypoint = start, .step = RoutePathStep::Travel(startId)};
        _open.push({Estimate(*start), startId});
        while (!_open.empty()) {
            const auto [total, id] = _open.top();
            _open.pop();
            // The lowest total comes up first, so once it is over maxCost, all that are left are
            // over it too.
            if (total > _options.maxCost) {
                return false;
            }
            // This reference stays good while Reach adds entries: an unordered_map may rehash, but
            // its elements don't move.
            Node& node = _reached.at(id);
            // A waypoint is queued again whenever a cheaper way to it turns up. The cheapest entry
            // comes up first and closes it, and the older ones are skipped here.
            if (std::exchange(node.isClosed, true)) {
                continue;
            }
            // Tested when taken from the queue, not when reached, since a cheaper way could still
            // turn up until then. If start and goal are the same, the route is that one step.
            if (id == goalId) {
                CollectRoute(goalId, into);
                return true;
            }
            GoOn(node);
        }
        return false;
    }

private:
    struct Node {
        const RuntimeWaypoint* waypoint = nullptr;
        float cost = 0.0f; // from the start
        int from = noWaypoint;
        RoutePathStep step = {};
        bool isClosed = false;
    };

    struct OpenNode {
        float total; // cost so far and what is left at least
        int id;
        bool operator>(const OpenNode& other) const { return total > other.total; }
    };

    bool IsOpen(const RuntimeWaypoint& waypoint) const {
        return PassesTags(waypoint.tags, _blockedTags, _options.allowedTags) && !_graph.IsDisabled(waypoint.globalId) &&
               Matches(_options.typeMask, waypoint.waypointType);
    }

    float Estimate(const RuntimeWaypoint& waypoint) const { return Distance(waypoint.worldPosition, _goal); }

    void GoOn(const Node& node) {
        const int id = node.step.globalId;
        // Each id in the queue has a waypoint, as Run and Reach see to that, and a waypoint is
        // expected to have a list of edges, even if it is empty.
        for (const RuntimeWaypointEdge& edge : *_graph.TryGetEdges(id)) {
            Reach(node, RoutePathStep::Travel(edge.toGlobalId), edge.cost);
        }
        const std::vector<RuntimeLaneLink>* lanes = _options.includeLaneChanges ? _graph.TryGetLaneLinks(id) : nullptr;
        if (!lanes) {
            return;
        }
        for (const RuntimeLaneLink& lane : *lanes) {
            const RuntimeWaypoint* target = _graph.TryGetWaypoint(lane.toGlobalId);
            if (target && !_graph.IsLaneChangeClosed(id, lane.toGlobalId)) {
                const float length = Distance(node.waypoint->worldPosition, target->worldPosition);
                Reach(node, {lane.toGlobalId, true, lane.side}, _laneChangeCost + length);
            }
        }
    }

    void Reach(const Node& from, RoutePathStep step, float cost) {
        const auto [place, isNew] = _reached.try_emplace(step.globalId);
        Node& node = place->second;
        // Looked up once for each id. One that is refused below stays in the map but isn't queued,
        // so no route leads through it.
        node.waypoint = isNew ? _graph.TryGetWaypoint(step.globalId) : node.waypoint;
        if (!node.waypoint || node.isClosed || !IsOpen(*node.waypoint)) {
            return;
        }
        constexpr float detour = 400.0f; // metres
        // Only the step into an avoided tag pays. Tags that the waypoint before has as well are
        // masked out, so going on along such a road costs nothing extra.
        const bool isAvoided = (node.waypoint->tags & ~from.waypoint->tags & _options.avoidedTags) != 0;
        // With keepsToKerb and a tag factor of 1, an edge of 12 onto an inner lane costs 12 * 1 *
        // 1.5 = 18. If it also enters an avoided tag, it is 418, as the detour isn't multiplied.
        const float total =
            from.cost + (isAvoided ? detour : 0.0f) +
            cost * WaypointSystemRegistry::GetCostMultiplier(node.waypoint->tags) * GetLaneFactor(*node.waypoint);
        if (isNew || node.from == noWaypoint || total < node.cost) {
            node.cost = total;
            node.from = from.step.globalId;
            node.step = step;
            _open.push({total + Estimate(*node.waypoint), step.globalId});
        }
    }

    float GetLaneFactor(const RuntimeWaypoint& waypoint) const {
        constexpr float innerLane = 1.5f, closedLane = 4.0f, inTime = 60.0f; // metres before it is closed
        if (!_options.keepsToKerb) {
            return 1.0f;
        }
        // A closure near ahead counts before the kerb: 50 m before it an edge of 12 costs 48, so
        // that agents change lanes in time. At 60 m or more the ordinary factors hold.
        const RuntimeWaypoint* closure = _graph.TryGetWaypoint(_graph.FindClosureAhead(waypoint.globalId));
        if (closure && Distance(closure->worldPosition, waypoint.worldPosition) < inTime) {
            return closedLane;
        }
        const std::vector<RuntimeLaneLink>* lanes = _graph.TryGetLaneLinks(waypoint.globalId);
        // A neighbour on the left makes a lane an inner one, so the leftmost lane has the factor
        // 1.
        const bool isInner = lanes && std::ranges::count(*lanes, LaneSide::Left, &RuntimeLaneLink::side) > 0;
        return isInner ? innerLane : 1.0f;
    }

    void CollectRoute(int goalId, std::vector<RoutePathStep>& into) const {
        // Ends at the start, the only one on the way without a from. It can't get one later, since
        // it is closed before anything else is reached.
        for (int id = goalId; id != noWaypoint; id = _reached.at(id).from) {
            into.push_back(_reached.at(id).step);
        }
        std::ranges::reverse(into);
    }

    const IPathSystem& _graph;
    const RouteOptions& _options;
    int _blockedTags;
    // At least 0, so a lane change costs no less than its length before the factors.
    float _laneChangeCost;
    Vector3 _goal;
    std::unordered_map<int, Node> _reached;
    std::priority_queue<OpenNode, std::vector<OpenNode>, std::greater<>> _open;
};

} // namespace

bool MergedGraphPathfinder::TryFindPath(const IPathSystem& graph, int startId, int goalId,
                                        std::vector<RoutePathStep>& into, const RouteOptions& options) {
    into.clear();
    return Search(graph, options).Run(startId, goalId, into);
}

} // namespace traffic
