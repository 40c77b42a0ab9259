#include "game/world/tiles/markers/TileMarkers.h"

#include "game/world/tiles/markers/WaypointItem.h"

namespace world {

using engine::SceneObject;

static WaypointItemType GetType(ForecourtKind kind) {
    switch (kind) {
    case ForecourtKind::RestStop:
        return WaypointItemType::RestStop;
    case ForecourtKind::FuelStation:
        return WaypointItemType::PetrolPump;
    default:
        return WaypointItemType::Factory; // as stands are called there
    }
}

void AddYards(SceneObject& tile, const TilePlan& plan) {
    SceneObject& yards = tile.AddChild("Yards");
    auto& reference = tile.AddComponent<WaypointItemReference>();
    for (const PlannedForecourt& court : plan.forecourts) {
        if (court.kind == ForecourtKind::Weighbridge) {
            continue;
        }
        SceneObject& yard = yards.AddChild(std::string(engine::ToText(court.kind)));
        yard.SetLocalPose(court.position, court.rotation);
        auto& item = yard.AddComponent<WaypointItem>();
        item.waypointItemType = GetType(court.kind);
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
