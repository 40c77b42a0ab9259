#include "game/traffic/tiles/TilePaths.h"

#include "engine/assets/Resources.h"
#include "game/traffic/graph/LocalPathCollection.h"
#include "game/traffic/graph/WaypointSystemDefinition.h"
#include "game/world/tiles/TileTemplates.h"

namespace traffic {

using engine::Ref;
using world::LaneLink;
using world::LaneWaypoint;

namespace {

int CountAgentsPerCell(world::TerrainType type) {
    switch (type) {
    case world::TerrainType::CityLarge:
        return 3;
    case world::TerrainType::CityMedium:
    case world::TerrainType::CitySmall:
    case world::TerrainType::CityInHill:
        return 2;
    default:
        return 1;
    }
}

int CountPeoplePerCell(world::TerrainType type) { return 2 * CountAgentsPerCell(type) - 1; }

int PackId(const LocalPathAsset& path, int waypoint) {
    return PackedWaypointLocalIdUtility::Pack(path.waypointType, waypoint);
}

void FillPath(const world::LaneNet& net, LocalPathAsset& path) {
    for (const LaneWaypoint& waypoint : net.waypoints) {
        path.waypoints.push_back({.packedLocalId = PackId(path, static_cast<int>(path.waypoints.size())),
                                  .localPosition = waypoint.position,
                                  .localEuler = engine::Quaternion::LookRotation(waypoint.forward).ToEuler(),
                                  .isSpawnPoint = waypoint.isSpawnPoint,
                                  .speedLimitKmh = waypoint.speedLimit,
                                  .halfWidthLeft = waypoint.roomLeft,
                                  .halfWidthRight = waypoint.roomRight});
    }
    for (const LaneLink& link : net.links) {
        const int from = PackId(path, link.from), to = PackId(path, link.to);
        if (link.isLaneChange) {
            path.laneLinks.push_back({from, to});
        } else {
            path.localLinks.push_back({from, to});
        }
    }
    // Lanes of neighbours lie at least 3 m apart, and their ends less than 1 m. Both look the same way.
    for (const world::LaneConnector& connector : net.connectors) {
        path.worldConnectionWaypoints.push_back({.sourcePackedLocalId = PackId(path, connector.waypoint),
                                                 .maxConnectionDistance = 2.0f,
                                                 .allowedTypeMask = path.waypointType,
                                                 .oneWay = connector.leaves,
                                                 .receiveOnly = !connector.leaves});
    }
}

// A lane that only leads into lanes with this tag gets it, too: a vehicle that may not go there would stand at its end.
void SpreadBack(const world::LaneNet& net, int tag, LocalPathAsset& roads) {
    const std::size_t count = roads.waypoints.size();
    std::vector<std::vector<std::size_t>> before(count);
    std::vector<int> waysOn(count);
    for (const LaneLink& link : net.links) {
        if (!link.isLaneChange) {
            before[static_cast<std::size_t>(link.to)].push_back(static_cast<std::size_t>(link.from));
            ++waysOn[static_cast<std::size_t>(link.from)];
        }
    }
    for (const world::LaneConnector& connector : net.connectors) {
        waysOn[static_cast<std::size_t>(connector.waypoint)] += connector.leaves ? 1 : 0;
    }
    std::vector<std::size_t> tagged;
    for (std::size_t i = 0; i < count; ++i) {
        if (roads.waypoints[i].tags & tag) {
            tagged.push_back(i);
        }
    }
    while (!tagged.empty()) {
        const std::size_t to = tagged.back();
        tagged.pop_back();
        for (std::size_t from : before[to]) {
            if (--waysOn[from] == 0 && !(roads.waypoints[from].tags & tag)) {
                roads.waypoints[from].tags |= tag;
                tagged.push_back(from);
            }
        }
    }
}

void AddPaths(engine::SceneObject& root) {
    const Ref<world::PlannedTile> tile = root.GetComponent<world::PlannedTile>();
    if (!tile) {
        return;
    }
    const std::string& name = tile->plan->description.name;
    std::vector<PathEntry> entries;
    if (!tile->plan->lanes.waypoints.empty()) {
        auto& roads = engine::CreateAsset<LocalPathAsset>("roads of " + name);
        TilePaths::FillRoads(*tile->plan, roads);
        entries.push_back({&roads});
    }
    if (!tile->plan->walks.waypoints.empty()) {
        auto& footpaths = engine::CreateAsset<LocalPathAsset>("footpaths of " + name);
        TilePaths::FillFootpaths(*tile->plan, footpaths);
        entries.push_back({&footpaths});
    }
    if (!entries.empty()) {
        root.AddComponent<LocalPathCollection>()._entries = std::move(entries);
    }
}

} // namespace

void TilePaths::FillRoads(const world::TilePlan& plan, LocalPathAsset& roads) {
    const Ref<WaypointSystemDefinition> system = WaypointSystemRegistry::Get("Vehicle");
    roads.waypointType = WaypointType::Vehicle;
    roads.globalDefaultMaxPeds = CountAgentsPerCell(plan.description.type);
    FillPath(plan.lanes, roads);

    const auto tag = [&](int waypoint, const char* name) {
        roads.waypoints.at(static_cast<std::size_t>(waypoint)).tags |= system->TagBit(name);
    };
    for (int i = 0; i < static_cast<int>(plan.lanes.waypoints.size()); ++i) {
        const LaneWaypoint& lane = plan.lanes.At(i);
        tag(i, lane.isNarrow ? "Narrow" : "Gps"); // the player's bus is led where it fits
        if (lane.isServiceLane) {
            tag(i, "ServiceLane");
        }
        if (lane.isTurn) {
            tag(i, "Turn");
        }
    }
    SpreadBack(plan.lanes, system->TagBit("Narrow"), roads);
    SpreadBack(plan.lanes, system->TagBit("ServiceLane"), roads);
    for (LocalWaypoint& waypoint : roads.waypoints) {
        if (waypoint.tags & system->TagBit("Narrow")) {
            waypoint.allowedAgentTypes = ~(system->AgentBit("Bus") | system->AgentBit("Truck"));
        }
    }
    for (const world::PlannedSignal& signal : plan.signals) {
        tag(signal.waypoint, "JunctionStart");
    }
    for (const LaneLink& link : plan.lanes.links) {
        if (plan.lanes.At(link.from).isTurn && !plan.lanes.At(link.to).isTurn) {
            tag(link.to, "JunctionEnd");
        }
    }
    for (const world::PlannedForecourt& court : plan.forecourts) {
        if (court.kind == world::ForecourtKind::BusStand) {
            for (const world::PlannedBay& bay : court.bays) {
                tag(bay.waypoint, "DepotSpawn");
            }
            constexpr int busBehind = 4; // waypoints from the rear bay of the outer lane
            tag(court.bays[2].waypoint - busBehind, "DepotSpawn");
        }
    }
}

void TilePaths::FillFootpaths(const world::TilePlan& plan, LocalPathAsset& footpaths) {
    const Ref<WaypointSystemDefinition> system = WaypointSystemRegistry::Get("PedSystem");
    footpaths.waypointType = WaypointType::Pedestrian;
    const bool isVillage = plan.description.IsVillage();
    footpaths.globalDefaultMaxPeds =
        CountPeoplePerCell(isVillage ? world::TerrainType::CityLarge : plan.description.type);
    FillPath(plan.walks, footpaths);
    for (std::size_t i = 0; i < footpaths.waypoints.size(); ++i) {
        const LaneWaypoint& walk = plan.walks.waypoints[i];
        footpaths.waypoints[i].tags = system->TagBit(walk.isServiceLane ? "Platform" : "Footpath") |
                                      (walk.isCrossing ? system->TagBit("Crossing") : 0);
    }
}

void TilePaths::Register() {
    [[maybe_unused]] static const engine::Token listener = engine::Resources::OnTemplateBuilt.Add(&AddPaths);
}

} // namespace traffic
