/*
 * Runs the ride as one coroutine: it fills the HUD, waits until the engine runs, leads the bus to
 * the stop and then to the end, and closes with a notification. The position of the bus is looked
 * up on the main road's curve, so the distances here are metres along that curve, not straight
 * lines. LeadTo polls them and hands over to Halt once the bus stands near enough.
 */
#include "game/street/StreetRide.h"

#include "engine/assets/Resources.h"
#include "engine/core/Format.h"
#include "engine/vehicle/VehicleController.h"
#include "game/foundation/events/EventID.h"
#include "game/street/StreetRoads.h"
#include "game/ui/messages/GamePlayNotification.h"
#include "game/ui/messages/GamePlayerNotificationDataSO.h"
#include "game/ui/messages/MessageDisplayPriority.h"
#include "game/vehicle/BusController.h"
#include "game/vehicle/BusEvents.h"
#include "game/vehicle/hud/BusHUDController.h"
#include "game/vehicle/hud/HUDController.h"
#include "game/vehicle/hud/RideHud.h"
#include "game/vehicle/passengers/PassengerModuleWrapper.h"

#include <algorithm>

namespace street {

using namespace engine;
using foundation::EventBus;
using Keys = foundation::EventID::InGameMessage;

COMPONENT_CODE(StreetRide)

static constexpr float nearEnough = 15.0f;  // metres
static constexpr double boardingTime = 4.0; // seconds

Routine StreetRide::WhenStarted() {
    BeginRide();
    const Ref<VehicleController> bus = GetComponent<VehicleController>();
    co_await Until([bus] { return bus->engine.IsRunning(); });
    const auto [busStop, end] = StreetRoads::GetHalts();
    co_await LeadTo(busStop, "Bazaar", "PickUpPassengers");
    co_await LeadTo(end, "Bus Stand", "DropPassengers");
    ui::GamePlayNotification::OnGamePlayNotification.Raise(
        Resources::Load<ui::GamePlayerNotificationDataSO>("Ride/Notifications/SmoothRide"), true);
}

void StreetRide::BeginRide() {
    constexpr int limit = 50; // km/h
    const auto [busStop, end] = StreetRoads::GetHalts();
    const float way = end - StreetRoads::start;
    // The stops are shares of the way, not metres: the bus stop lies at 560 - 250 = 310 m, divided
    // by `way`.
    vehicle::BeginRide(*hud, *GetComponent<VehicleController>(),
                       {.source = "Temple Road",
                        .destination = "Bus Stand",
                        .distance = way,
                        .stops = {0.0f, (busStop - StreetRoads::start) / way, 1.0f}});
    vehicle::BusEvents::OnSpeedLimitUpdate.Raise(limit);
    hud->SetHUDStatus(vehicle::HUDStatus::OnlyEngineStartBtnShow);
}

Routine StreetRide::LeadTo(float halt, std::string place, std::string messageId) {
    const Ref<vehicle::BusHUDController> way = hud->GetComponent<vehicle::BusHUDController>();
    way->UpdateStop(place);
    EventBus::Publish(Keys::Show, messageId, ui::MessageDisplayPriority::Medium);
    while (!StandsAt(halt)) {
        const float end = StreetRoads::GetHalts().back();
        // Comes to (position - start) / (end - start): 0 at 250 m, 1 at the end, and below 0 if
        // the bus rolls back behind the start.
        vehicle::BusEvents::OnTripProgressUpdated.Raise(1.0f - GetWayTo(end) / (end - StreetRoads::start));
        way->SetDistanceToStop(GetWayTo(halt));
        // Looks four times a second. A bus that passes the halt without slowing down stays in this
        // loop and has to come back.
        co_await Seconds(0.25);
    }
    co_await Halt();
    // Withdrawn only after the halt, so the message stays on the screen while the doors are open.
    EventBus::Publish(Keys::Disable, messageId);
}

Routine StreetRide::Halt() {
    const Ref<vehicle::PassengerModuleWrapper> door = GetComponentInChildren<vehicle::PassengerModuleWrapper>();
    const Ref<vehicle::BusController> bus = GetComponent<vehicle::BusController>();
    bus->OnBusParkedAtStop(true);
    door->OnDoorBtnClicked();
    co_await Seconds(boardingTime);
    // The same button opens and closes, so a second click is right only while the door is still
    // open.
    if (bus->IsDoorOpen()) { // the driver may have been faster
        door->OnDoorBtnClicked();
    }
}

float StreetRide::GetWayTo(float halt) const {
    return halt - StreetRoads::GetCourse().Find(GetObject().GetPosition()).distance;
}

// The sign is dropped, so a bus that went too far counts as well: for the stop at 560 m anything
// between 545 and 575 m will do, if it has all but stopped.
bool StreetRide::StandsAt(float halt) const {
    return std::abs(GetWayTo(halt)) < nearEnough && GetComponent<VehicleController>()->GetSpeed() < 0.3f;
}

} // namespace street
