// Where its lane ends in another one: the player's bus that comes along there goes first.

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

// Who is ahead of its nose goes first himself: the bus then holds back.
NodeStatus VehicleContext::LetPlayerPassAtLaneEnd() {
    constexpr float gap = 3.0f;        // metres behind the bus
    constexpr float slowest = 1.0f;    // m/s; who stands there is passed
    constexpr float leastAlike = 0.8f; // of both directions
    constexpr int sight = 10;          // waypoints
    Ref<Body> player;
    if (!TryPlayerBody(player) || !EnsureQuery()) {
        return NodeStatus::Success;
    }
    const engine::SceneObject& bus = player->GetObject();
    const Vector3 place = bus.InverseTransformPoint(GetPosition());
    const bool isBeside = std::abs(place.x) > s_playerHalf.x && std::abs(place.x) < 6.0f && place.z < s_playerHalf.y &&
                          place.z > -s_playerHalf.y - OwnLength() - gap;
    if (!isBeside || Dot(bus.GetForward(), GetBodyForward()) < leastAlike ||
        Dot(BodyVelocity(player), bus.GetForward()) < slowest) {
        return NodeStatus::Success;
    }
    const std::vector<int> lane = FollowLane(*_query, bus.GetPosition());
    const std::vector<int>& route = GetRoute();
    const int end = std::min(static_cast<int>(route.size()), GetIndex() + sight);
    for (int i = GetIndex(); i < end; ++i) {
        if (std::ranges::find(lane, route[static_cast<std::size_t>(i)]) != lane.end()) {
            WaitAt(WaypointPos(std::max(i - 1, 0)), "end of the lane"); // from there on it would come over
            break;
        }
    }
    return NodeStatus::Success;
}

} // namespace ai_vehicles
