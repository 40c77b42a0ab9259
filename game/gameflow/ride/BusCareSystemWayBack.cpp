// How a player whose bus has left the road, or stands across the lanes, is offered the free way back: the one that the
// pause has. Others hardly get past him, and not everybody looks into the pause. Nobody is moved unasked.

#include "engine/core/Time.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/Attention.h"
#include "game/gameflow/ride/BusCareSystem.h"
#include "game/gameflow/ride/CheckPointSystem.h"
#include "game/gameflow/ride/DetourSystem.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/RideDriver.h"
#include "game/traffic/graph/IPathQueryService.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/ui/popups/CommonPopup.h"
#include "game/vehicle/BusController.h"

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

void BusCareSystem::Tick() {
    constexpr double patience = 30.0; // seconds
    const Ref<SceneObject> object = GetRide().bus->TruckTransform;
    const auto bus = object ? object->GetComponent<vehicle::BusController>() : nullptr;
    const double now = Time::GetNow();
    if (!bus || !bus->IsStanding()) {
        _nextLookAtLanes = now + patience;
        return;
    }
    if (now < _nextLookAtLanes) {
        return;
    }
    _nextLookAtLanes = now + 1.0;
    const auto driver = object->GetComponent<RideDriver>(); // gets out by itself
    if (!(driver && driver->HasWheel()) && StandsAcross(*object) &&
        TryOfferWayBack("Your bus stands across the lanes. We put it straight, and it costs nothing.")) {
        _nextLookAtLanes = infinity; // asked once, until he has driven
    }
}

bool BusCareSystem::TryOfferWayBack(const std::string& why) {
    const bool isDoorOpen = GetRide().bus->TruckTransform->GetComponent<vehicle::BusController>()->IsDoorOpen();
    if (!GetRide().attention->IsFree() || !GetRide().attention->IsDriving() || isDoorOpen ||
        !GetRide().checkPoints->CanReposition()) {
        return false;
    }
    const auto goBack = [care = Ref<BusCareSystem>(this)] {
        if (care) {
            care->GetRide().detours->PutBusBack();
        }
    };
    ui::CommonPopup::GetInstance()->GetConfirmationScreen()->InitializeYesOrNo("Back to the road?", why, "Yes", "No",
                                                                               goBack, {});
    return true;
}

} // namespace gameflow
