#include "game/world/routes/TileWay.h"

#include "game/world/routes/TerrainMergeDirectionsHelper.h"
#include "game/world/streaming/AssignedTerrainInfo.h"
#include "game/world/tiles/TileCatalogue.h"
#include "game/world/tiles/TileTemplates.h"

namespace world {

using Side = TerrainMergeDirection;

namespace {

// Lanes of buses by which a road that leaves the tile on this side begins or ends; all bays of the stands for None.
std::vector<int> GetEnds(const TilePlan& plan, Side side, bool isEntry) {
    if (side != Side::None) {
        const PlannedExit* exit = plan.FindExit(side);
        return exit ? std::vector{isEntry ? exit->in.back() : exit->out.back()} : std::vector<int>();
    }
    std::vector<int> bays;
    for (const PlannedForecourt& court : plan.forecourts) {
        if (court.kind == ForecourtKind::BusStand) {
            for (const PlannedBay& bay : court.bays) {
                bays.push_back(bay.waypoint);
            }
        }
    }
    return bays;
}

// The plan knows the tile as it was drawn.
Side TurnBack(Side side, int rotation) {
    return side == Side::None ? side
                              : TerrainMergeDirectionsHelper::RotateTerrainMergeDirection(side, 4 - rotation / 90);
}

float Measure(const TilePlan& plan, const std::vector<int>& waypoints) {
    float length = 0.0f;
    for (std::size_t i = 1; i < waypoints.size(); ++i) {
        length += Distance(plan.lanes.At(waypoints[i - 1]).position, plan.lanes.At(waypoints[i]).position);
    }
    return length;
}

// By a slip road. Of two rest stops one lies across the road.
float MeasureToRestStop(const TilePlan& plan, const TileWay& way) {
    float nearest = engine::infinity;
    float found = 0.5f * way.length;
    for (const PlannedForecourt& court : plan.forecourts) {
        if (court.kind != ForecourtKind::RestStop) {
            continue;
        }
        const engine::Vector3 entry = plan.lanes.At(court.entry).position;
        float along = 0.0f;
        for (std::size_t i = 0; i < way.waypoints.size(); ++i) {
            const engine::Vector3 place = plan.lanes.At(way.waypoints[i]).position;
            along += i > 0 ? Distance(plan.lanes.At(way.waypoints[i - 1]).position, place) : 0.0f;
            if (const float beside = Distance(place, entry); beside < nearest) {
                nearest = beside;
                found = along + Distance(entry, court.bays.front().position);
            }
        }
    }
    return found;
}

float MeasureToFuelStation(const TilePlan& plan, const TileWay& way) {
    float least = engine::infinity;
    for (const PlannedForecourt& court : plan.forecourts) {
        if (court.kind != ForecourtKind::FuelStation || way.waypoints.empty()) {
            continue;
        }
        const std::vector<int> toPump = plan.lanes.FindWay(way.waypoints.front(), court.bays.front().waypoint);
        least = toPump.empty() ? least : std::min(least, Measure(plan, toPump));
    }
    return least;
}

} // namespace

// The shortest of all.
TileWay TileWay::Find(const TilePlan& plan, int rotation, Side entry, Side exit) {
    TileWay shortest;
    for (const int from : GetEnds(plan, TurnBack(entry, rotation), true)) {
        for (const int to : GetEnds(plan, TurnBack(exit, rotation), false)) {
            TileWay way{plan.lanes.FindWay(from, to)};
            way.length = Measure(plan, way.waypoints);
            if (!way.waypoints.empty() && (shortest.waypoints.empty() || way.length < shortest.length)) {
                shortest = std::move(way);
            }
        }
    }
    shortest.hasRestStop = plan.description.HasForecourt(ForecourtKind::RestStop);
    shortest.toRestStop = MeasureToRestStop(plan, shortest);
    shortest.toFuelStation = MeasureToFuelStation(plan, shortest);
    return shortest;
}

std::shared_ptr<const TilePlan> FindPlan(const AssignedTerrainInfo& tile) {
    const TileDescription* description = FindTile(tile.sceneIndex);
    return description ? TileTemplates::GetPlan(description->name) : nullptr;
}

TileWay TileWay::Find(const AssignedTerrainInfo& tile) {
    const std::shared_ptr<const TilePlan> plan = FindPlan(tile);
    return plan ? Find(*plan, tile.rotation, tile.entryDirection, tile.exitDirection) : TileWay();
}

} // namespace world
