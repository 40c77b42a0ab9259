#include "game/world/tiles/markers/TileMarkers.h"

#include "game/world/roads/ResourceFactoryItem.h"
#include "game/world/roads/RoadSetData.h"
#include "game/world/streaming/TerrainRoot.h"
#include "game/world/tiles/YardKinds.h"
#include "game/world/tiles/markers/WaypointItem.h"

#include <algorithm>

namespace world {

using engine::SceneObject;

static engine::Ref<ZelTerrainMergeItem> AddRoadEnd(SceneObject& parent, const TilePlan& plan, const PlannedExit& exit) {
    SceneObject& end = parent.AddChild(std::string(engine::ToText(exit.side)));
    end.SetLocalPosition(exit.position);
    auto& item = end.AddComponent<ZelTerrainMergeItem>();
    item.mergeDirection = exit.side;
    item.nearestInWaypointIndex = exit.in.back();
    item.nearestOutWaypointIndex = exit.out.back();
    for (int waypoint : exit.in) {
        item.inWaypointData.push_back(plan.lanes.At(waypoint).position);
    }
    for (int waypoint : exit.out) {
        item.outWaypointData.push_back(plan.lanes.At(waypoint).position);
    }
    SceneObject& out = end.AddChild("Exit"); // in the kerb lane, where buses leave
    out.SetLocalPosition(plan.lanes.At(exit.out.back()).position - exit.position);
    item.outPostions.push_back(engine::Ref<SceneObject>(&out));
    return engine::Ref<ZelTerrainMergeItem>(&item);
}

// In the kerb lane of a tile without a stand.
static const LaneWaypoint& FindStart(const TilePlan& plan) {
    return *std::find_if(plan.lanes.waypoints.begin(), plan.lanes.waypoints.end(),
                         [](const LaneWaypoint& waypoint) { return waypoint.isSpawnPoint; });
}

static engine::Ref<SpawnNodeItem> AddStart(SceneObject& tile, const LaneWaypoint& start) {
    SceneObject& place = tile.AddChild("Start");
    place.SetLocalPose(start.position, engine::Quaternion::LookRotation(start.forward));
    auto& node = place.AddComponent<SpawnNodeItem>();
    node._spawnPoint = engine::Ref<SceneObject>(&place);
    return engine::Ref<SpawnNodeItem>(&node);
}

static bool IsStart(const PlannedForecourt& court) { return GetYardKind(court.kind).startsAs.has_value(); }

SpawnNodeItem& GetStart(SceneObject& tile, const TilePlan& plan, const PlannedForecourt& court) {
    const auto number = std::count_if(plan.forecourts.data(), &court, &IsStart);
    return *tile.GetComponentsInChildren<SpawnNodeItem>(true).at(static_cast<std::size_t>(number));
}

void NameStarts(SceneObject& tile, ResourceID busStand, ResourceID depot) {
    std::vector<ResourceFactoryData> places;
    for (const engine::Ref<SpawnNodeItem>& start : tile.GetComponentsInChildren<SpawnNodeItem>(true)) {
        if (const auto building = start->GetComponent<BuildingIdentifier>()) {
            const ForecourtKind kind = start->isDepot ? ForecourtKind::Depot : ForecourtKind::BusStand;
            building->typeOfBuilding = start->isDepot ? depot : busStand;
            places.push_back({building->typeOfBuilding, ChooseYardLook(kind, building->typeOfBuilding, 0).place});
        }
    }
    if (!places.empty()) {
        auto& factories = tile.GetOrAddComponent<ResourceFactoryItem>();
        factories.resourceFactoryDatas = std::move(places);
        factories.Initialize();
    }
}

void AddRoadSet(SceneObject& tile, const TilePlan& plan) {
    tile.AddComponent<TerrainRoot>();
    if (plan.exits.empty()) {
        return;
    }
    auto& roads = tile.AddComponent<RoadSetData>();
    SceneObject& ends = tile.AddChild("Road Ends");
    for (const PlannedExit& exit : plan.exits) {
        roads._terrainMergeItems.push_back(AddRoadEnd(ends, plan, exit));
    }
    for (const PlannedForecourt& court : plan.forecourts) {
        if (IsStart(court)) {
            const engine::Ref<SpawnNodeItem> start = AddStart(tile, plan.lanes.At(court.bays.front().waypoint));
            start->isDepot = court.kind == ForecourtKind::Depot;
            start->GetObject().AddComponent<BuildingIdentifier>().typeOfBuilding = *GetYardKind(court.kind).startsAs;
            roads._defaultSpawnNodeItem = roads._defaultSpawnNodeItem ? roads._defaultSpawnNodeItem : start;
        }
    }
    if (!roads._defaultSpawnNodeItem) {
        roads._defaultSpawnNodeItem = AddStart(tile, FindStart(plan));
    }
}

void AddYards(SceneObject& tile, const TilePlan& plan) {
    SceneObject& yards = tile.AddChild("Yards");
    auto& reference = tile.AddComponent<WaypointItemReference>();
    for (const PlannedForecourt& court : plan.forecourts) {
        const YardKind& kind = GetYardKind(court.kind);
        if (!kind.waypoints) {
            continue;
        }
        SceneObject& yard = yards.AddChild(std::string(engine::ToText(court.kind)));
        yard.SetLocalPose(court.position, court.rotation);
        auto& item = yard.AddComponent<WaypointItem>();
        item.waypointItemType = *kind.waypoints;
        const auto add = [&](int waypoint, WaypointRole role) {
            WaypointItemData point;
            point.position = court.rotation.Inverse() * (plan.lanes.At(waypoint).position - court.position);
            point.waypointIndex = waypoint;
            point.role = point.pointConfig.role = role;
            point.pointConfig.IsAssigned = true;
            item.waypointItemDatas.push_back(std::move(point));
        };
        add(court.entry, WaypointRole::RoadEntry);
        for (const PlannedBay& bay : court.bays) {
            add(bay.waypoint, WaypointRole::StopPoint);
        }
        add(court.exit, WaypointRole::RoadExit);
        reference.waypointItems.push_back(engine::Ref<WaypointItem>(&item));
    }
}

} // namespace world
