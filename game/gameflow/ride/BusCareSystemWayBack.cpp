// How a player whose bus has left the road, stands across the lanes, or is held up by traffic that is stuck, is offered
// the free way back: the one that the pause has. Not everybody looks there. Nobody is moved unasked.

#include "engine/core/Time.h"
#include "engine/physics/Physics.h"
#include "game/foundation/Layers.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/Attention.h"
#include "game/gameflow/ride/BusCareSystem.h"
#include "game/gameflow/ride/BusWay.h"
#include "game/gameflow/ride/CheckPointSystem.h"
#include "game/gameflow/ride/DetourSystem.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/RideDriver.h"
#include "game/traffic/control/TrafficRuleSystem.h"
#include "game/traffic/graph/IPathQueryService.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/ui/popups/CommonPopup.h"
#include "game/vehicle/BusController.h"
#include "game/vehicle/PlayerVehicleManager.h"
#include "game/world/builders/BusBuilder.h"

#include <algorithm>
#include <cmath>

using namespace engine;

namespace gameflow {

// In a junction some lane mostly leads his way, and in yards everybody stands as he likes.
static bool StandsAcross(const SceneObject& bus) {
    constexpr float reach = 12.0f;  // metres along the lanes
    constexpr float beside = 3.0f;  // metres from the middle of one
    constexpr float alike = 0.906f; // cosine of the angle to it
    const Ref<traffic::IPathQueryService> roads = traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery();
    std::vector<int> lanes;
    roads->GetWaypointsInRadius(bus.GetPosition(), reach, lanes, {.typeMask = traffic::WaypointType::Vehicle});
    const auto getForward = [&](int lane) { return roads->TryGetWaypoint(lane)->GetForward(); };
    const bool isOnRoad = std::ranges::any_of(lanes, [&](int lane) {
        const Vector3 way = bus.GetPosition() - roads->TryGetWaypoint(lane)->worldPosition;
        return (way - getForward(lane) * Dot(way, getForward(lane))).Length() < beside;
    });
    return isOnRoad && std::ranges::none_of(
                           lanes, [&](int lane) { return std::fabs(Dot(getForward(lane), bus.GetForward())) > alike; });
}

// For his way: those across the median have others.
static bool SeesSignal(const SceneObject& bus) {
    constexpr float sight = 200.0f, beside = 12.0f; // metres
    const auto rules = traffic::TrafficRuleSystem::TryGetInstance();
    const Ref<traffic::IPathQueryService> roads = traffic::RuntimePathMergeSystem::GetInstance()->GetPathQuery();
    return rules && std::ranges::any_of(rules->GetControls(), [&](const Ref<traffic::ITrafficControl>& control) {
               return control->GetControlType() == traffic::TrafficControlType::Signal &&
                      std::ranges::any_of(control->GetBoundWaypointIds(), [&](int id) {
                          const traffic::RuntimeWaypoint* line = roads->TryGetWaypoint(id);
                          const Vector3 place = line ? bus.InverseTransformPoint(line->worldPosition) : Vector3();
                          return place.z > 0.0f && place.z < sight && std::abs(place.x) < beside;
                      });
           });
}

// By a vehicle that stands right before it.
static bool IsHeldUp(const SceneObject& bus) {
    constexpr float reach = 6.0f; // metres
    const float front = bus.GetComponent<vehicle::PlayerVehicleManager>()->model->measures.front;
    const Vector3 middle = bus.TransformPoint({0.0f, 1.2f, front + 0.5f * reach});
    return !Physics::IsBoxFree(middle, {1.2f, 0.6f, 0.5f * reach}, bus.GetRotation(),
                               {.layers = foundation::MaskOf({foundation::Layer::AIVehicle})});
}

// What he is told of how he stands; null while that is nothing unusual.
static const char* FindTrouble(const SceneObject& bus, double standsFor, double heldUpFor) {
    constexpr double patience = 30.0; // seconds
    constexpr double queue = 45.0;    // others would have driven on,
    constexpr double red = 85.0;      // also after a red light
    if (standsFor > patience && StandsAcross(bus)) {
        return "Your bus stands across the lanes. We put it straight, and it costs nothing.";
    }
    const bool isStuck = heldUpFor > queue && (heldUpFor > red || !SeesSignal(bus));
    return isStuck ? "The vehicle ahead isn't moving. We clear your way, and it costs nothing." : nullptr;
}

void BusCareSystem::Tick() {
    const Ref<SceneObject> object = GetRide().bus->TruckTransform;
    const auto bus = object ? object->GetComponent<vehicle::BusController>() : nullptr;
    const double now = Time::GetNow();
    if (!bus || !bus->IsStanding()) {
        _standsSince = _heldUpSince = _nextLook = now;
        return;
    }
    if (!CanOfferWayBack()) { // nor can he drive on: people get in, or he fills his tank
        _standsSince = _heldUpSince = now;
    }
    if (now < _nextLook) {
        return;
    }
    _nextLook = now + 1.0;
    _heldUpSince = IsHeldUp(*object) ? _heldUpSince : now;
    const char* trouble = FindTrouble(*object, now - _standsSince, now - _heldUpSince);
    if (trouble && TryOfferWayBack(trouble)) {
        _nextLook = infinity; // asked once, until he has driven
    }
}

bool BusCareSystem::CanOfferWayBack() const {
    const bool isDoorOpen = GetRide().bus->TruckTransform->GetComponent<vehicle::BusController>()->IsDoorOpen();
    return GetRide().attention->IsFree() && GetRide().attention->IsDriving() && !isDoorOpen &&
           GetRide().checkPoints->CanReposition();
}

// A bus that drives itself does so unless it is far from any lane.
static bool GetsBackByItself(const SceneObject& bus) {
    const auto driver = bus.GetComponent<RideDriver>();
    return driver && driver->HasWheel() && FindLane(bus.GetPosition()) != traffic::noWaypoint;
}

bool BusCareSystem::TryOfferWayBack(const std::string& why) {
    if (!CanOfferWayBack() || GetsBackByItself(*GetRide().bus->TruckTransform)) {
        return false;
    }
    const auto goBack = [care = Ref<BusCareSystem>(this)] {
        if (care) {
            care->GetRide().detours->PutBusBack();
        }
    };
    ui::CommonPopup::GetInstance()->GetConfirmationScreen()->Offer("Back to the road?", why, goBack);
    return true;
}

} // namespace gameflow
