// Where its lane ends in another one: the player's bus that comes along there goes first.

#include "game/ai_vehicles/brain/Directions.h"
#include "game/ai_vehicles/brain/VehicleContext.h"

#include <algorithm>
#include <cmath>

namespace ai_vehicles {

// The waypoints to which the bus comes if it stays in its lane.
static std::vector<int> FollowLane(const traffic::IPathQueryService& roads, Vector3 place) {
    constexpr float reach = 10.0f; // metres
    constexpr std::size_t most = 14;
    std::vector<int> lane;
    int next = noWaypoint;
    roads.TryGetNearestWaypoint(place, reach, next, traffic::WaypointType::Vehicle);
    while (next != noWaypoint && lane.size() < most) {
        lane.push_back(next);
        const std::vector<int> after = roads.GetConnectedWaypoints(next);
        next = after.empty() ? noWaypoint : after.front();
    }
    return lane;
}

// Metres from the middle of that lane.
static float MeasureBeside(const traffic::IPathQueryService& roads, const std::vector<int>& lane, Vector3 place) {
    const auto getDistance = [&](int waypoint) {
        return Distance(roads.TryGetWaypoint(waypoint)->worldPosition, place);
    };
    const traffic::RuntimeWaypoint& nearest = *roads.TryGetWaypoint(*std::ranges::min_element(lane, {}, getDistance));
    return std::abs(Dot(place - nearest.worldPosition, RightOf(nearest.GetForward())));
}

// Unless he is there well before it: then the bus holds back.
NodeStatus VehicleContext::LetPlayerPassAtLaneEnd() {
    constexpr float gap = 3.0f;         // metres behind the bus
    constexpr float farthest = 40.0f;   // before it
    constexpr float slowest = 1.0f;     // m/s; who stands there is passed
    constexpr float started = 3.0f;     // m/s that it soon has
    constexpr float lead = 2.2f;        // seconds
    constexpr float leastAlike = 0.8f;  // of both directions
    constexpr float leastBeside = 1.5f; // metres
    constexpr int sight = 10;           // waypoints
    Ref<Body> player;
    if (!TryPlayerBody(player) || !EnsureQuery()) {
        return NodeStatus::Success;
    }
    const engine::SceneObject& bus = player->GetObject();
    const Vector3 place = bus.InverseTransformPoint(GetPosition());
    const float busSpeed = Dot(BodyVelocity(player), bus.GetForward());
    const bool isBeside = std::abs(place.x) > s_playerHalf.x && std::abs(place.x) < 6.0f && place.z < farthest &&
                          place.z > -s_playerHalf.y - OwnLength() - gap;
    if (!isBeside || Dot(bus.GetForward(), GetBodyForward()) < leastAlike || busSpeed < slowest) {
        return NodeStatus::Success;
    }
    const std::vector<int> lane = FollowLane(*_query, bus.GetPosition());
    const std::vector<int>& route = GetRoute();
    const int end = std::min(static_cast<int>(route.size()), GetIndex() + sight);
    for (int i = GetIndex(); i < end; ++i) {
        if (std::ranges::find(lane, route[static_cast<std::size_t>(i)]) == lane.end()) {
            continue;
        }
        const Vector3 before = WaypointPos(std::max(i - 1, 0)); // from there on it would come over
        if (MeasureBeside(*_query, lane, before) < leastBeside) {
            break; // it is in the same lane, or comes home into it
        }
        const float room = Dot(WaypointPos(i) - bus.GetPosition(), bus.GetForward());
        if ((room - place.z) / std::max(_bb.Vehicle.Speed, started) + lead > (room - s_playerHalf.y) / busSpeed) {
            WaitAt(before, "end of the lane");
        }
        break;
    }
    return NodeStatus::Success;
}

} // namespace ai_vehicles
