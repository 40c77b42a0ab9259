#include "game/facilities/buses/YardExit.h"

#include "engine/assets/Resources.h"
#include "engine/core/Time.h"
#include "engine/physics/Body.h"
#include "game/ai_vehicles/brain/BehaviourTreeVehicleBrain.h"
#include "game/foundation/helpers/RuntimePlayerData.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/traffic/graph/Yards.h"

#include <algorithm>
#include <utility>

using namespace engine;
using ai_vehicles::VehicleRegistry;
using traffic::noWaypoint;

namespace facilities {

COMPONENT_CODE(YardExit)

namespace {

Ref<SceneObject> GetPlayer() {
    const auto player = Resources::Load<foundation::RuntimePlayerData>("Ride/Player");
    return player ? player->GetPlayer() : Ref<SceneObject>();
}

// Metres from the middle of the road's lane: there the lane of these vehicles is still so far from the player's, which
// runs between it and the road, that two buses pass each other.
constexpr float clearOfPlayersLane = 12.0f;
constexpr float farthestLine = 45.0f; // metres from the exit to where that is

traffic::IPathQueryService& GetRoads() { return *traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery(); }

} // namespace

void YardExit::WhenDisabled() {
    for (const Waiting& each : std::exchange(_waiting, {})) {
        if (each.brain && each.brain->GetContext()) {
            each.brain->GetContext()->planner.ClearDestination();
        }
    }
}

void YardExit::EachFrame() {
    const double now = Time::GetNow();
    if (now < _nextLook) {
        return;
    }
    _nextLook = now + 0.2;
    std::erase_if(_waiting, [](const Waiting& each) {
        return !each.brain || !each.brain->GetContext() ||
               each.brain->GetContext()->GetBlackboard().Route.Destination != each.line; // was sent elsewhere
    });
    const bool isBusy = IsRoadBusy();
    for (const Waiting& each : _waiting) {
        each.brain->GetContext()->orders.AnnounceDeparture();
        const float longest = HoldsUpPlayer(*each.brain->GetContext()) ? _longestWaitBeforePlayer : _longestWait;
        if (!isBusy || now - each.since > longest) {
            each.brain->GetContext()->planner.ClearDestination();
        }
    }
    for (const VehicleRegistry::Brain& brain : VehicleRegistry::GetAll()) {
        LookAt(brain, isBusy);
    }
}

void YardExit::LookAt(const VehicleRegistry::Brain& brain, bool isBusy) {
    constexpr float noticed = 25.0f, comfortable = 2.0f; // metres, m/s²
    ai_vehicles::VehicleContext* const driver = brain->GetContext();
    if (!driver || Distance(driver->own.GetPosition(), GetObject().GetPosition()) > noticed + farthestLine) {
        return;
    }
    const int line = FindLine(*driver);
    Vector3 place;
    if (!GetRoads().TryGetWaypointPosition(line, place)) {
        return;
    }
    const float left = Distance(driver->own.GetPosition(), place), speed = driver->GetBlackboard().Vehicle.Speed;
    if (left > noticed) {
        return;
    }
    driver->orders.AnnounceDeparture();
    if (isBusy && left > speed * speed / (2 * comfortable) + 1 && driver->orders.SetDestination(line, false)) {
        _waiting.push_back({brain, line, Time::GetNow()});
    }
}

int YardExit::FindLine(const ai_vehicles::VehicleContext& driver) const {
    const std::vector<int>& route = driver.route.GetWaypoints();
    int exit;
    if (!GetRoads().TryGetNearestWaypoint(GetObject().GetPosition(), 5, exit, traffic::WaypointType::Vehicle)) {
        return noWaypoint;
    }
    const auto next = route.begin() + std::clamp<std::ptrdiff_t>(driver.route.GetIndex(), 0, std::ssize(route));
    for (auto each = std::find(next, route.end(), exit); each != next && each != route.end();) {
        if (IsInYard(GetRoads(), *--each) &&
            std::abs(GetObject().InverseTransformPoint(GetRoads().TryGetWaypoint(*each)->worldPosition).x) >
                clearOfPlayersLane) {
            return *each;
        }
    }
    return noWaypoint;
}

// He has come out of a pump or a wash bay in the same lane, and waits there, too.
bool YardExit::HoldsUpPlayer(const ai_vehicles::VehicleContext& driver) const {
    constexpr float edge = 21.0f, behind = 40.0f; // metres
    const Ref<SceneObject> player = GetPlayer();
    if (!player) {
        return false;
    }
    const Vector3 his = GetObject().InverseTransformPoint(player->GetPosition());
    const float ahead = GetObject().InverseTransformPoint(driver.own.GetPosition()).z - his.z;
    return his.x < -clearOfPlayersLane && his.x > -edge && ahead > 0 && ahead < behind;
}

bool YardExit::IsRoadBusy() const {
    const Ref<SceneObject> player = GetPlayer();
    return (player && (WillComeBy(*player) || ComesOut(*player))) ||
           std::ranges::any_of(VehicleRegistry::GetAll(),
                               [this](const auto& brain) { return WillComeBy(brain->GetObject()); });
}

bool YardExit::WillComeBy(const SceneObject& vehicle) const {
    constexpr float slow = 5.5f; // m/s, as in the yard
    const Ref<Body> body = vehicle.GetComponent<Body>();
    const Vector3 velocity = body ? body->GetVelocity() : Vector3{};
    const float speed = velocity.Length();
    if (speed < slow || Dot(velocity, GetObject().GetForward()) < speed * 0.7f) {
        return false;
    }
    const Vector3 from = GetObject().InverseTransformPoint(vehicle.GetPosition());
    const float bend = std::abs(from.z) * 0.12f;
    return from.z < 5 && from.z > -speed * _neededGap - 10 && std::abs(from.x) < 3 + bend;
}

bool YardExit::ComesOut(const SceneObject& player) const {
    constexpr float rolls = 1.0f;   // m/s
    constexpr float behind = 30.0f; // metres
    const Ref<Body> body = player.GetComponent<Body>();
    const Vector3 from = GetObject().InverseTransformPoint(player.GetPosition());
    return body && Dot(body->GetVelocity(), GetObject().GetForward()) > rolls && from.z < 0 &&
           from.z > -farthestLine - behind && std::abs(from.x) < clearOfPlayersLane;
}

} // namespace facilities
