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
    const Ref<VehicleController> bus = GetComponent<VehicleController>();
    co_await Until([bus] { return bus->engine.IsRunning(); });
    const auto [busStop, end] = StreetRoads::GetHalts();
    co_await LeadTo(busStop, "PickUpPassengers");
    co_await LeadTo(end, "DropPassengers");
    ui::GamePlayNotification::OnGamePlayNotification.Raise(
        Resources::Load<ui::GamePlayerNotificationDataSO>("Ride/Notifications/SmoothRide"), true);
}

Routine StreetRide::LeadTo(float halt, std::string messageId) {
    EventBus::Publish(Keys::Show, messageId, ui::MessageDisplayPriority::Medium);
    while (!StandsAt(halt)) {
        const float way = std::max(GetWayTo(halt), 0.0f);
        EventBus::Publish(Keys::UpdateObjective, messageId, Format("{0} m to go", std::lround(way / 10.0f) * 10));
        co_await Seconds(0.25);
    }
    co_await Halt();
    EventBus::Publish(Keys::Disable, messageId);
}

Routine StreetRide::Halt() {
    const Ref<vehicle::PassengerModuleWrapper> door = GetComponentInChildren<vehicle::PassengerModuleWrapper>();
    const Ref<vehicle::BusController> bus = GetComponent<vehicle::BusController>();
    bus->OnBusParkedAtStop(true);
    door->OnDoorBtnClicked();
    co_await Seconds(boardingTime);
    door->OnDoorBtnClicked();
}

float StreetRide::GetWayTo(float halt) const {
    return halt - StreetRoads::GetCourse().Find(GetObject().GetPosition()).distance;
}

bool StreetRide::StandsAt(float halt) const {
    return std::abs(GetWayTo(halt)) < nearEnough && GetComponent<VehicleController>()->GetSpeed() < 0.3f;
}

} // namespace street
