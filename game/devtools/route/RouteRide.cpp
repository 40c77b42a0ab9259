#include "game/devtools/route/RouteRide.h"

#include "engine/core/Log.h"
#include "engine/vehicle/VehicleController.h"
#include "game/vehicle/BusEvents.h"
#include "game/vehicle/hud/HUDController.h"
#include "game/vehicle/hud/RideHud.h"
#include "game/world/map/RouteInfo.h"
#include "game/world/roads/RoadBlocksController.h"
#include "game/world/roads/RoadSetData.h"
#include "game/world/routes/TerrainMergeDirectionsHelper.h"
#include "game/world/tiles/TileTemplates.h"

#include <array>

namespace devtools {

using engine::Vector3;
using world::ForecourtKind;
using world::TerrainMergeDirection;

COMPONENT_CODE(RouteRide)

namespace {

// Lanes of buses by which a road that leaves the tile on this side begins or ends; all bays of the stands for None.
std::vector<int> GetEnds(const world::TilePlan& plan, TerrainMergeDirection side, bool isEntry) {
    if (side != TerrainMergeDirection::None) {
        const world::PlannedExit* exit = plan.FindExit(side);
        return exit ? std::vector{isEntry ? exit->in.back() : exit->out.back()} : std::vector<int>();
    }
    std::vector<int> bays;
    for (const world::PlannedForecourt& court : plan.forecourts) {
        if (court.kind == ForecourtKind::BusStand) {
            for (const world::PlannedBay& bay : court.bays) {
                bays.push_back(bay.waypoint);
            }
        }
    }
    return bays;
}

// The shortest of all ways through the tile.
std::vector<int> FindWay(const world::TilePlan& plan, TerrainMergeDirection entry, TerrainMergeDirection exit) {
    std::vector<int> shortest;
    for (const int from : GetEnds(plan, entry, true)) {
        for (const int to : GetEnds(plan, exit, false)) {
            std::vector<int> way = plan.lanes.FindWay(from, to);
            if (!way.empty() && (shortest.empty() || way.size() < shortest.size())) {
                shortest = std::move(way);
            }
        }
    }
    return shortest;
}

} // namespace

void RouteRide::WhenCreated() { loader->OnTerrainLoad.Add(this, &RouteRide::OpenTile); }

void RouteRide::OpenTile(world::AssignedTerrainInfo& tile, world::TerrainRoot& root) {
    if (const engine::Ref<world::RoadSetData> roads = root.GetComponent<world::RoadSetData>()) {
        roads->InitializeReferences();
        roads->UpdatePositions();
        roads->ModifyTerrainMergeItemRotation(tile.rotation);
        roads->ModifyRoadBlockAndRoadDirectionBoard(tile.rotation);
    }
    if (const engine::Ref<world::RoadBlocksController> blocks = root.GetComponent<world::RoadBlocksController>()) {
        blocks->BlockDirectionsOtherThan(std::array{tile.entryDirection, tile.exitDirection});
    }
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
    // The plan knows the tile as it was drawn.
    const auto inPlan = [&](TerrainMergeDirection side) {
        return side == TerrainMergeDirection::None
                   ? side
                   : world::TerrainMergeDirectionsHelper::RotateTerrainMergeDirection(side, 4 - tile.rotation / 90);
    };
    const world::TilePlan& plan = *root.GetComponent<world::PlannedTile>()->plan;
    std::vector<Vector3> places;
    for (const int waypoint : FindWay(plan, inPlan(tile.entryDirection), inPlan(tile.exitDirection))) {
        places.push_back(root.TransformPoint(plan.lanes.At(waypoint).position));
    }
    if (places.size() < 2) {
        engine::Log::Error("[RouteRide] there is no way for a bus through " + tile.generatedTerrainID);
        return;
    }
    const engine::Ref<RouteDriver> driver = bus->GetComponent<RouteDriver>();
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
    const int tiles = static_cast<int>(loader->GetBoundsAndTerrainInfos().size());
    _length = static_cast<float>(tiles - 1) * world::tileSize; // from the middle of the first to that of the last
    vehicle::BeginRide(*hud, *bus->GetComponent<engine::VehicleController>(),
                       {.source = source,
                        .destination = destination,
                        .distance = world::RouteInfo::GetDistanceFromNoOfTerrains(tiles)});
}

void RouteRide::EachFrame() {
    if (_length > 0.0f) {
        vehicle::BusEvents::OnTripProgressUpdated.Raise(bus->GetComponent<RouteDriver>()->GetDistance() / _length);
    }
}

} // namespace devtools
