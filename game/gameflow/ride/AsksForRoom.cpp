#include "game/gameflow/ride/AsksForRoom.h"

#include "engine/core/Time.h"
#include "engine/physics/Body.h"
#include "engine/vehicle/VehicleLights.h"
#include "game/ai_vehicles/boards/MergeRequests.h"
#include "game/gameflow/ride/BusWay.h"
#include "game/traffic/control/TrafficRuleSystem.h"
#include "game/traffic/control/TrafficSignal.h"
#include "game/traffic/graph/IPathQueryService.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/vehicle/BusController.h"
#include "game/vehicle/PlayerVehicleManager.h"
#include "game/world/builders/BusBuilder.h"

using namespace engine;

namespace gameflow {

COMPONENT_CODE(AsksForRoom)

// Out of a stop at once: there its indicator means nothing else, and it soon rolls.
void AsksForRoom::EachFrame() {
    constexpr float longest = 60.0f; // seconds; then he has only forgotten his indicator
    const int side = FindSide();
    if (side == 0 || !IsHeldUp()) {
        _heldUpFor = 0.0f;
        return;
    }
    _heldUpFor = std::max(_heldUpFor + Time::GetDelta(), IsBesideLanes(side) ? notice : 0.0f);
    if (GetSeconds() > 0.0f && GetSeconds() < longest) {
        Ask(side);
    }
}

// Nobody is to wait for a bus that lets people in, nor beside one that waits at a red light.
bool AsksForRoom::IsHeldUp() const {
    constexpr float creeping = 3.0f; // m/s
    constexpr float queue = 110.0f;  // metres before a signal
    if (GetComponent<Body>()->GetVelocity().Length() > creeping ||
        GetComponent<vehicle::BusController>()->IsDoorOpen()) {
        return false;
    }
    const auto rules = traffic::TrafficRuleSystem::TryGetInstance();
    const auto signal =
        rules ? rules->TryGetSignalAhead(GetObject().GetPosition(), GetObject().GetForward(), queue) : nullptr;
    return !signal || signal->GetPhase() == traffic::SignalPhase::Green;
}

int AsksForRoom::FindSide() const {
    const VehicleLights& lights = *GetComponent<VehicleLights>();
    return lights.BlinksRight() ? 1 : lights.BlinksLeft() ? -1 : 0;
}

// Metres to that side; 0 for one that leads elsewhere.
float AsksForRoom::MeasureTo(int lane, int side) const {
    constexpr float leastAlike = 0.7f;
    const SceneObject& bus = GetObject();
    const traffic::RuntimeWaypoint* place =
        traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery()->TryGetWaypoint(lane);
    if (!place || Dot(place->GetForward(), bus.GetForward()) < leastAlike) {
        return 0.0f;
    }
    const Vector3 right = Cross(Vector3::Up(), place->GetForward());
    return Dot(place->worldPosition - bus.GetPosition(), right) * static_cast<float>(side);
}

bool AsksForRoom::IsBesideLanes(int side) const {
    return MeasureTo(FindLane(GetObject().GetPosition(), GetObject().GetForward()), side) > 0.5f * laneWidth;
}

void AsksForRoom::Ask(int side) const {
    constexpr float spare = 3.0f;     // metres behind the bus
    constexpr float besideOwn = 1.0f; // where there is none on that side, its own is the nearest
    const SceneObject& bus = GetObject();
    const int landing = FindLane(bus.TransformPoint({static_cast<float>(side) * laneWidth, 0, 0}), bus.GetForward());
    if (MeasureTo(landing, side) > besideOwn) {
        const float tail = GetComponent<vehicle::PlayerVehicleManager>()->model->measures.back;
        ai_vehicles::MergeRequests::Post(ai_vehicles::VehicleId{GetComponent<Body>()->GetInstanceId()}, landing,
                                         bus.TransformPoint({0, 0, tail - spare}), bus.GetForward());
    }
}

} // namespace gameflow
