/*
 * Hands the program the start-up steps of all that stands beside the road, from stands and pumps
 * to the buses of the traffic. One step is made here and waits for the ride's display, to put
 * distances on its map.
 */
#include "game/foundation/Registration.h"
#include "game/facilities/buses/AIBus.h"
#include "game/facilities/care/RepairBayItem.h"
#include "game/facilities/depots/DepotMapItem.h"
#include "game/facilities/events/RoadEventScenes.h"
#include "game/facilities/foot/ArrowMarkers.h"
#include "game/facilities/fuel/FuelChecker.h"
#include "game/facilities/fuel/PetrolBunkItem.h"
#include "game/facilities/intermediate/IntermediatePoint.h"
#include "game/facilities/rest/RestStopMapItem.h"
#include "game/facilities/stops/BusPassengerBridge.h"
#include "game/facilities/stops/DepotGateTriggerPoint.h"
#include "game/facilities/stops/MapDistances.h"
#include "game/facilities/stops/StandBuilder.h"
#include "game/facilities/toll/TollController.h"
#include "game/facilities/wash/WashRigAnimator.h"
#include "game/facilities/weighing/WeightTollController.h"
#include "game/vehicle/hud/RideHud.h"

namespace facilities {

// The listener is static, so it is added once however often this is called, and it stays. Each
// display that is made later gets its own distances; its screen must have a child named exactly
// "Map".
static void ShowDistancesOnMap() {
    [[maybe_unused]] static const engine::Token listener = vehicle::OnRideHudMade.Add(
        [](const vehicle::HudPlaces& places) { MapDistances::Add(*places.screen.FindChild("Map")); });
}

// Without extern, a const at namespace scope would be visible in this file alone.
extern const foundation::Registration registration = {
    .atRegistration = {STEP(BusPassengerBridge::FitPlayerBuses), STEP(FuelChecker::FitPlayerBuses),
                       STEP(AIBus::FitBuses), STEP(RegisterStands), STEP(DepotGateTriggerPoint::FitStands),
                       STEP(DepotMapItem::FitYards), STEP(RegisterFuelStations), STEP(RegisterWashBays),
                       STEP(RegisterArrowMarkers), STEP(RegisterRestStops), STEP(RegisterRoadsideShelters),
                       STEP(RegisterWorkshops), STEP(RegisterTollPlazas), STEP(RegisterWeighbridges),
                       STEP(RegisterRoadEventPoints), STEP(RegisterRoadEventScenes), STEP(ShowDistancesOnMap)},
};

} // namespace facilities
