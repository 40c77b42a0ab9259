/*
 * Places the spot where the driver leaves and boards his bus, and switches the bus between obeying
 * and standing idle. OnExitVehicle takes the controls away and shows the arrow; Interact undoes
 * both.
 */
#include "game/facilities/foot/PlayerTruckExitPoint.h"

#include "game/facilities/foot/ArrowMarkers.h"
#include "game/ui/Icons.h"
#include "game/vehicle/BusController.h"
#include "game/vehicle/PlayerVehicleManager.h"
#include "game/world/builders/BusAssembly.h"

using namespace engine;

namespace facilities {

COMPONENT_CODE(PlayerTruckExitPoint)

PlayerTruckExitPoint& PlayerTruckExitPoint::Attach(SceneObject& bus) {
    constexpr float aside = 1.0f, behind = 1.7f, overRoof = 0.8f; // metres; others come out of the door
    const world::BusMeasures& measures = bus.GetComponent<vehicle::PlayerVehicleManager>()->model->measures;
    const world::BusDoorway& door = measures.doorways.front();
    SceneObject& place = bus.AddChild("Exit Point");
    // Negative x is the side of the door: a bus 2.5 metres wide puts him at -2.25, and 1.7 metres
    // behind the rear edge of the first doorway.
    place.SetLocalPosition({-0.5f * measures.width - aside, 0.0f, door.back - behind});
    SceneObject& marker = bus.AddChild("Arrow Point");
    marker.SetLocalPosition({-0.5f * measures.width, measures.height + overRoof, 0.5f * (door.back + door.front)});
    PlayerTruckExitPoint& exit = place.AddComponent<PlayerTruckExitPoint>();
    exit.arrowMarkerPoint = &marker;
    exit.buttonSprite = ui::GetIcon(ui::Icon::Steering);
    return exit;
}

void PlayerTruckExitPoint::SetObeying(bool isObeying) {
    if (const Ref<vehicle::BusController> bus = GetComponentInParents<vehicle::BusController>()) {
        bus->ToggleVehicleInput(isObeying);
    }
}

void PlayerTruckExitPoint::ToggleVehicleArrowMarker(bool isShown) {
    // The arrow is made when it is first wanted and then only shown or hidden, so hiding one that
    // was never made does nothing.
    if (!_arrowObj && isShown) {
        _arrowObj = HangArrow(busArrow, arrowMarkerPoint, GetObject());
    }
    if (_arrowObj) {
        _arrowObj->SetActive(isShown);
    }
}

void PlayerTruckExitPoint::OnExitVehicle() {
    SetObeying(false);
    ToggleVehicleArrowMarker(true);
}

void PlayerTruckExitPoint::Interact() {
    SetObeying(true);
    ToggleVehicleArrowMarker(false);
    // Raised last, so that whoever listens finds the bus obeying again.
    OnInteract.Raise();
}

} // namespace facilities
