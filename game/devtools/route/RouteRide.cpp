#include "game/devtools/route/RouteRide.h"

#include "engine/cameras/VirtualCamera.h"
#include "engine/core/Log.h"
#include "engine/scene/Scene.h"
#include "engine/vehicle/VehicleController.h"
#include "game/gameflow/ride/RideWay.h"
#include "game/traffic/gps/RouteGuide.h"
#include "game/vehicle/hud/HUDController.h"
#include "game/vehicle/hud/RideHud.h"
#include "game/vehicle/input/DesktopInputProvider.h"
#include "game/world/map/RouteInfo.h"
#include "game/world/roads/RoadBlocksController.h"
#include "game/world/roads/RoadSetData.h"
#include "game/world/routes/TileWay.h"
#include "game/world/tiles/TileTemplates.h"

#include <array>
#include <cmath>

namespace devtools {

using engine::Vector3;

COMPONENT_CODE(RouteRide)

void RouteRide::WhenCreated() { loader->OnTerrainLoad.Add(this, &RouteRide::OpenTile); }

void RouteRide::EachFrame() {
    constexpr float touch = 0.1f;
    vehicle::DesktopInputProvider& hands = *bus->GetComponent<vehicle::DesktopInputProvider>();
    if (hands.GetThrottle() > touch || hands.GetBrake() > touch || std::fabs(hands.GetSteering()) > touch) {
        bus->GetComponent<gameflow::RouteDriver>()->SetEnabled(false);
    }
}

void OpenRoads(const world::AssignedTerrainInfo& tile, const world::TerrainRoot& root,
               std::span<const world::TerrainMergeDirection> open) {
    if (const engine::Ref<world::RoadSetData> roads = root.GetComponent<world::RoadSetData>()) {
        roads->InitializeReferences();
        roads->UpdatePositions();
        roads->ModifyTerrainMergeItemRotation(tile.rotation);
        roads->ModifyRoadBlockAndRoadDirectionBoard(tile.rotation);
    }
    if (const engine::Ref<world::RoadBlocksController> blocks = root.GetComponent<world::RoadBlocksController>()) {
        blocks->BlockDirectionsOtherThan(open);
    }
}

void RouteRide::OpenTile(world::AssignedTerrainInfo& tile, world::TerrainRoot& root) {
    OpenRoads(tile, root, std::array{tile.entryDirection, tile.exitDirection});
    AddWay(tile, root.GetObject());
}

// Once for each tile of the route: it may come again while the bus stands on it.
void RouteRide::AddWay(const world::AssignedTerrainInfo& tile, const engine::SceneObject& root) {
    const std::vector<world::BoundsAndTerrainInfo>& route = loader->GetBoundsAndTerrainInfos();
    const auto index = static_cast<std::size_t>(_nextTile);
    if (index >= route.size() || &*route[index].assignedTerrainInfo != &tile) {
        return;
    }
    ++_nextTile;
    const world::TilePlan& plan = *root.GetComponent<world::PlannedTile>()->plan;
    std::vector<Vector3> places;
    for (const int waypoint : world::TileWay::Find(tile).waypoints) {
        places.push_back(root.TransformPoint(plan.lanes.At(waypoint).position));
    }
    if (places.size() < 2) {
        engine::Log::Error("[RouteRide] there is no way for a bus through " + tile.generatedTerrainID);
        return;
    }
    const engine::Ref<gameflow::RouteDriver> driver = bus->GetComponent<gameflow::RouteDriver>();
    driver->AddWay(places);
    if (index == 0) {
        PlaceBus(places[0], places[1]);
    }
    if (index + 1 == route.size()) {
        driver->SetComplete();
    }
}

void RouteRide::PlaceBus(Vector3 place, Vector3 next) {
    bus->SetPose(place, engine::Quaternion::LookRotation(next - place));
    bus->SetActive(true);
    for (const engine::Ref<engine::VirtualCamera>& view : engine::Scenes::FindAll<engine::VirtualCamera>()) {
        view->InvalidatePreviousState(); // it is there at once
    }
    way->Begin(bus);
    way->GetGuide().Lead();
    way->CountProgress(true);
    const int tiles = static_cast<int>(loader->GetBoundsAndTerrainInfos().size());
    vehicle::BeginRide(*hud, *bus->GetComponent<engine::VehicleController>(),
                       {.source = source,
                        .destination = destination,
                        .distance = world::RouteInfo::GetDistanceFromNoOfTerrains(tiles)});
}

} // namespace devtools
