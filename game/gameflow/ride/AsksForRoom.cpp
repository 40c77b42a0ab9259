#include "game/gameflow/ride/AsksForRoom.h"

#include "engine/core/Time.h"
#include "engine/physics/Body.h"
#include "engine/vehicle/VehicleLights.h"
#include "game/ai_vehicles/boards/MergeRequests.h"
#include "game/gameflow/ride/BusWay.h"
#include "game/traffic/control/TrafficRuleSystem.h"
#include "game/traffic/control/TrafficSignal.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/traffic/graph/Yards.h"
#include "game/vehicle/BusController.h"
#include "game/vehicle/PlayerVehicleManager.h"
#include "game/world/builders/BusBuilder.h"

#include <cmath>

using namespace engine;
using traffic::noWaypoint;

namespace gameflow {

COMPONENT_CODE(AsksForRoom)

static const traffic::IPathQueryService& GetRoads() {
    return *traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery();
}

// Out of a stop at once: there its indicator means nothing else, and it soon rolls.
void AsksForRoom::EachFrame() {
    constexpr float longest = 60.0f;                 // seconds; then he has only forgotten his indicator
    constexpr float rolling = 1.0f, creeping = 3.0f; // m/s
    constexpr float besideLane = 1.2f;               // metres; then some of the bus is out of it
    const int own = FindLane(GetObject().GetPosition(), GetObject().GetForward());
    _isOnSlipRoad = EndsSoon(own) || (_isOnSlipRoad && std::abs(MeasureTo(own, 1)) > besideLane);
    const bool leavesStop = _isOnSlipRoad || (!IsInYard(GetRoads(), own) && MeasureTo(own, FindSide()) > besideLane);
    const bool wantsIn = (FindSide() != 0 || (_isOnSlipRoad && GetSpeed() > rolling)) &&
                         !GetComponent<vehicle::BusController>()->IsDoorOpen() && (leavesStop || !IsAtRedLight());
    const bool isWaiting = wantsIn && GetSpeed() < creeping && leavesStop == _leavesStop;
    _leavesStop = leavesStop;
    _waitedFor = isWaiting ? std::max(_waitedFor + Time::GetDelta(), leavesStop ? notice : 0.0f) : 0.0f;
    if (wantsIn && (leavesStop || GetSeconds() > 0.0f) && GetSeconds() < longest) {
        Ask(leavesStop ? FindRoadBeside(own) : FindNextLane());
    }
}

// So many metres on in that lane, or where it ends.
static int FollowLane(int lane, float way) {
    const traffic::IPathQueryService& roads = GetRoads();
    for (int next = roads.GetNextInLane(lane); way > 0.0f && next != noWaypoint; next = roads.GetNextInLane(lane)) {
        way -= Distance(roads.TryGetWaypoint(lane)->worldPosition, roads.TryGetWaypoint(next)->worldPosition);
        lane = next;
    }
    return lane;
}

// A lane of a yard that leads back onto the road, so that those who come up there have time to stay behind the bus.
bool AsksForRoom::EndsSoon(int lane) const {
    constexpr float least = 35.0f; // metres; from there on the bus comes close to them
    constexpr float seconds = 5.0f;
    return IsInYard(GetRoads(), lane) && !IsInYard(GetRoads(), FollowLane(lane, least + seconds * GetSpeed()));
}

// Or in the queue before it: nobody is to wait beside that.
bool AsksForRoom::IsAtRedLight() const {
    constexpr float queue = 110.0f; // metres
    const auto rules = traffic::TrafficRuleSystem::TryGetInstance();
    const auto signal =
        rules ? rules->TryGetSignalAhead(GetObject().GetPosition(), GetObject().GetForward(), queue) : nullptr;
    return signal && signal->GetPhase() != traffic::SignalPhase::Green;
}

// Where its own lane leads it soon, so that those who drive beside the bus have it before them, too. Its nose points
// across the next one on the way out.
int AsksForRoom::FindRoadBeside(int own) const {
    constexpr float farthest = 15.0f; // metres
    constexpr float soon = 1.5f;      // seconds
    const Vector3 place = GetRoads().TryGetWaypoint(FollowLane(own, soon * GetSpeed()))->worldPosition;
    int lane = noWaypoint;
    GetRoads().TryGetNearestWaypoint(place, farthest, lane, traffic::WaypointType::Vehicle, traffic::GetYardTag());
    return lane;
}

int AsksForRoom::FindNextLane() const {
    constexpr float laneWidth = 3.5f; // metres
    constexpr float besideOwn = 1.0f; // where there is none on that side, its own is the nearest
    const int side = FindSide();
    const SceneObject& bus = GetObject();
    const int lane = FindLane(bus.TransformPoint({static_cast<float>(side) * laneWidth, 0, 0}), bus.GetForward());
    return MeasureTo(lane, side) > besideOwn ? lane : noWaypoint;
}

float AsksForRoom::GetSpeed() const { return GetComponent<Body>()->GetVelocity().Length(); }

int AsksForRoom::FindSide() const {
    const VehicleLights& lights = *GetComponent<VehicleLights>();
    return lights.BlinksRight() ? 1 : lights.BlinksLeft() ? -1 : 0;
}

// Metres to that side; 0 for one that leads elsewhere.
float AsksForRoom::MeasureTo(int lane, int side) const {
    constexpr float leastAlike = 0.7f;
    const SceneObject& bus = GetObject();
    const traffic::RuntimeWaypoint* place = GetRoads().TryGetWaypoint(lane);
    if (!place || Dot(place->GetForward(), bus.GetForward()) < leastAlike) {
        return 0.0f;
    }
    const Vector3 right = Cross(Vector3::Up(), place->GetForward());
    return Dot(place->worldPosition - bus.GetPosition(), right) * static_cast<float>(side);
}

void AsksForRoom::Ask(int landing) const {
    if (landing == noWaypoint) {
        return;
    }
    constexpr float spare = 6.0f; // metres behind the bus
    const SceneObject& bus = GetObject();
    const world::BusMeasures& measures = GetComponent<vehicle::PlayerVehicleManager>()->model->measures;
    const float rear = measures.back - spare;
    ai_vehicles::MergeRequests::Post(
        ai_vehicles::VehicleId{GetComponent<Body>()->GetInstanceId()},
        {landing, bus.TransformPoint({0, 0, rear}), bus.GetForward(), GetSpeed(), measures.front - rear});
}

} // namespace gameflow
