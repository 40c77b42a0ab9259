// Where its lane ends in another one, the player's bus that comes along there goes first.

#include "game/ai_vehicles/brain/Following.h"

#include "game/ai_vehicles/brain/Directions.h"
#include "game/ai_vehicles/brain/OwnRoute.h"
#include "game/traffic/graph/Yards.h"

#include <algorithm>
#include <cmath>

namespace ai_vehicles {

namespace {

// The waypoints to which the bus comes if it stays in its lane.
std::vector<int> FollowLane(const traffic::IPathQueryService& roads, Vector3 place) {
    constexpr float reach = 10.0f; // metres
    constexpr std::size_t most = 14;
    std::vector<int> lane;
    int next = noWaypoint;
    roads.TryGetNearestWaypoint(place, reach, next, traffic::WaypointType::Vehicle);
    for (; next != noWaypoint && lane.size() < most; next = roads.GetNextInLane(next)) {
        lane.push_back(next);
    }
    return lane;
}

// Metres from the middle of that lane.
float MeasureBeside(const traffic::IPathQueryService& roads, const std::vector<int>& lane, Vector3 place) {
    const auto getDistance = [&](int waypoint) {
        return Distance(roads.TryGetWaypoint(waypoint)->worldPosition, place);
    };
    const traffic::RuntimeWaypoint& nearest = *roads.TryGetWaypoint(*std::ranges::min_element(lane, {}, getDistance));
    return std::abs(Dot(place - nearest.worldPosition, RightOf(nearest.GetForward())));
}

// In a lane next to that of the player's bus, and the same way.
bool DrivesBeside(const OwnVehicle& own, const engine::SceneObject& bus) {
    constexpr float gap = 3.0f;           // metres behind the bus
    constexpr float farthest = 40.0f;     // before it
    constexpr float farthestAside = 9.0f; // the lanes of a stand lie that far apart
    constexpr float leastAlike = 0.8f;    // of both directions
    const Vector3 place = bus.InverseTransformPoint(own.GetPosition());
    const engine::Vector2 half = OwnVehicle::GetPlayerHalf();
    return std::abs(place.x) > half.x && std::abs(place.x) < farthestAside && place.z < farthest &&
           place.z > -half.y - own.OwnLength() - gap && Dot(bus.GetForward(), own.GetBodyForward()) >= leastAlike;
}

// Its flank is beside that of the bus, or its tail right before the nose.
bool IsAlongside(const OwnVehicle& own, const engine::SceneObject& bus) {
    constexpr float gap = 1.0f; // metres
    const float half = OwnVehicle::GetPlayerHalf().y;
    const float nose = bus.InverseTransformPoint(own.GetPosition()).z + own.GetBlackboard().Vehicle.BumperAhead;
    return nose > -half && nose - own.OwnLength() < half + gap;
}

// Where he comes out of a yard, it is his lane that ends: those on the road halt behind him when he asks for room, or
// drive on.
bool JoinsFromYard(const traffic::IPathQueryService& roads, Vector3 player, int own) {
    constexpr float reach = 10.0f; // metres
    int lane = noWaypoint;
    return !IsInYard(roads, own) && roads.TryGetNearestWaypoint(player, reach, lane, traffic::WaypointType::Vehicle) &&
           IsInYard(roads, lane);
}

// One that stands there is passed, unless it indicates that it wants to get out.
bool IsDrivingOn(const Ref<Body>& player) {
    constexpr float slowest = 1.0f; // m/s
    return player->GetVelocity().Length() > slowest || OwnVehicle::Indicates(player);
}

} // namespace

NodeStatus Following::LetPlayerPassAtLaneEnd() {
    constexpr float patience = 10.0f; // seconds
    Ref<Body> player;
    if (!OwnVehicle::TryPlayerBody(player) || !_route.EnsureQuery()) {
        return NodeStatus::Success;
    }
    if (!DrivesBeside(_own, player->GetObject())) {
        _waitedForPlayer = 0;
        return NodeStatus::Success;
    }
    if (!IsDrivingOn(player) || _waitedForPlayer > patience ||
        JoinsFromYard(*_route.GetQuery(), player->GetObject().GetPosition(), _route.GetCurrentWaypoint())) {
        return NodeStatus::Success;
    }
    if (const std::optional<Vector3> line = FindLineBesidePlayer(player)) {
        _own.WaitAt(*line, "end of the lane");
        // Behind a queue that stands neither of them gets any farther.
        const bool mayDriveOn = GetLead().Class == ObstacleClass::Player || _bb.Situation.LeadSpeed > MovingBodySpeed;
        _waitedForPlayer += mayDriveOn ? _bb.TickDelta : 0;
    }
    return NodeStatus::Success;
}

// Where it has to wait before it comes over. None when it is there well before the bus, which then holds back.
std::optional<Vector3> Following::FindLineBesidePlayer(const Ref<Body>& player) const {
    constexpr float started = 3.0f;   // m/s that both soon have
    constexpr float headStart = 2.2f; // seconds
    constexpr float margin = 0.5f;    // metres between the two
    constexpr int sight = 10;         // waypoints
    const engine::SceneObject& bus = player->GetObject();
    const std::vector<int> lane = FollowLane(*_route.GetQuery(), bus.GetPosition());
    const std::vector<int>& route = _route.GetWaypoints();
    const auto leavesRoom = [&](Vector3 place) {
        return MeasureBeside(*_route.GetQuery(), lane, place) >
               _own.BodyHalfWidth() + OwnVehicle::GetPlayerHalf().x + margin;
    };
    const int next = _route.GetIndex();
    const int end = std::min(static_cast<int>(route.size()), next + sight);
    int landing = next;
    while (landing < end && std::ranges::find(lane, route[static_cast<std::size_t>(landing)]) == lane.end()) {
        ++landing;
    }
    // In a bend one who drives ahead in the same lane is beside the bus's nose, too.
    if (landing >= end || MeasureBeside(*_route.GetQuery(), lane, _own.GetPosition()) < OwnVehicle::GetPlayerHalf().x) {
        return {};
    }
    int last = landing - 1; // from there on it would come over; a slip road comes closer little by little
    while (last > next && !leavesRoom(_route.WaypointPos(last))) {
        --last;
    }
    Vector3 before = _route.WaypointPos(last);
    // It has begun to come over, or does so out of a closed lane, as its new route begins in the other one.
    const Vector3 halt = _own.GetPosition() + _own.GetBodyForward() * _own.BrakeNoticeDistance(0);
    const bool startsBeside = _bb.Vehicle.Speed < started && !_bb.FreePass.Overtaking;
    if (last < next || (startsBeside && !leavesRoom(before))) {
        before = halt;
    }
    if (!leavesRoom(before)) {
        // It is in the same lane, or comes home into it, or would halt in the way of the bus: it drives on. Only beside
        // the bus it halts at once, wherever that is.
        return !_bb.FreePass.Overtaking && IsAlongside(_own, bus) ? std::optional(_own.GetPosition()) : std::nullopt;
    }
    const float ahead = bus.InverseTransformPoint(_own.GetPosition()).z;
    const float speed = std::min(_bb.Vehicle.Speed, _bb.Situation.LeadSpeed); // in a queue no faster than that
    const float busSpeed = std::max(Dot(OwnVehicle::BodyVelocity(player), bus.GetForward()), started);
    const float room = Dot(_route.WaypointPos(landing) - bus.GetPosition(), bus.GetForward());
    const bool isBefore =
        (room - ahead) / std::max(speed, started) + headStart <= (room - OwnVehicle::GetPlayerHalf().y) / busSpeed;
    return isBefore ? std::nullopt : std::optional(before);
}

} // namespace ai_vehicles
