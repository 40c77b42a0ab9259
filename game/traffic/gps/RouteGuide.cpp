#include "game/traffic/gps/RouteGuide.h"

#include "game/traffic/graph/LocalPathCollection.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"
#include "game/world/routes/TileWay.h"

#include <cmath>

namespace traffic {

using engine::Ref;
using engine::Vector3;
using world::BoundsAndTerrainInfo;

COMPONENT_CODE(RouteGuide)

void RouteGuide::WhenCreated() {
    gps->NoPathAvailable.Add(this, &RouteGuide::HandleNoPath);
    loader->OnTerrainLoad.Add(this, [this](world::AssignedTerrainInfo&, world::TerrainRoot&) { FollowTiles(); });
}

void RouteGuide::Lead() {
    _place.reset();
    Extend();
}

void RouteGuide::LeadTo(Vector3 place) {
    _place = place;
    Extend();
}

void RouteGuide::FollowTiles() {
    if (_isLeading && !_place) {
        Extend();
    }
}

// Tiles that went and came again have other waypoints.
void RouteGuide::HandleNoPath(GPSNoPathReason) {
    if (int end = noWaypoint; _isLeading && TryFindEnd(end)) {
        LeadAnew(end);
    }
}

void RouteGuide::LeadAnew(int end) {
    if (_place) {
        gps->SetDestination(*_place);
    } else {
        gps->SetDestination(end);
    }
    _beyond = MeasureBeyond(end);
}

// The way so far stays as it is, and with it what the driver sees.
void RouteGuide::Extend() {
    _isLeading = true;
    int end = noWaypoint;
    if (!TryFindEnd(end)) {
        return;
    }
    if (gps->ExtendRoute(end)) {
        _beyond = MeasureBeyond(end);
    } else {
        LeadAnew(end);
    }
}

const std::vector<RouteGuide::Leg>& RouteGuide::GetLegs() {
    if (_legs.empty()) {
        for (const BoundsAndTerrainInfo& tile : loader->GetBoundsAndTerrainInfos()) {
            const world::TileWay way = world::TileWay::Find(*tile.assignedTerrainInfo);
            _legs.push_back({way.waypoints.empty() ? noWaypoint : way.waypoints.back(), way.length});
        }
    }
    return _legs;
}

// Where the way leaves a tile, or the bay on the last one. False until the tile is there.
bool RouteGuide::TryFindExit(std::size_t tile, int& waypoint) {
    const Ref<engine::SceneObject> root =
        loader->GetBoundsAndTerrainInfos()[tile].assignedTerrainInfo->sceneRootTransform;
    const auto paths = root ? root->GetComponent<LocalPathCollection>() : nullptr;
    if (!paths) {
        return false;
    }
    const int roads = LocalPathCollection::GetPlacementPathId(paths->_entries.at(0).asset, root);
    waypoint = GlobalWaypointIdUtility::Pack(roads, GetLegs()[tile].lastWaypoint);
    return true;
}

// The lane at the place. Or else the exit of the last tile that is there.
bool RouteGuide::TryFindEnd(int& waypoint) {
    const Ref<RuntimePathMergeSystem> graph = RuntimePathMergeSystem::GetInstance();
    if (_place) {
        constexpr float reach = 30.0f; // metres
        return graph->GetPathQuery()->TryGetNearestWaypoint(*_place, reach, waypoint, WaypointType::Vehicle);
    }
    for (std::size_t i = GetLegs().size(); i-- > 0;) {
        if (TryFindExit(i, waypoint)) {
            return graph->TryGetWaypoint(waypoint) != nullptr;
        }
    }
    return false;
}

// From there to the end of its tile, and over all tiles behind that. On the last one it leads to the stand itself.
float RouteGuide::MeasureBeyond(int waypoint) {
    const Ref<RuntimePathMergeSystem> graph = RuntimePathMergeSystem::GetInstance();
    const Vector3 place = graph->TryGetWaypoint(waypoint)->worldPosition;
    const std::vector<BoundsAndTerrainInfo>& tiles = loader->GetBoundsAndTerrainInfos();
    float length = 0.0f;
    for (std::size_t i = tiles.size(); i-- > 0;) {
        const Vector3 away = place - tiles[i].assignedTerrainInfo->GetObject().GetPosition();
        if (std::max(std::fabs(away.x), std::fabs(away.z)) <= world::tileReach) {
            int exit = noWaypoint;
            const RuntimeWaypoint* last = TryFindExit(i, exit) ? graph->TryGetWaypoint(exit) : nullptr;
            return length + (last && i + 1 < tiles.size() ? Distance(place, last->worldPosition) : 0.0f);
        }
        length += GetLegs()[i].length;
    }
    return 0.0f;
}

float RouteGuide::GetWholeLength() {
    float length = 0.0f;
    for (const Leg& leg : GetLegs()) {
        length += leg.length;
    }
    return length;
}

float RouteGuide::GetDistanceTo(int tile) {
    const std::vector<Leg>& legs = GetLegs();
    float distance = GetDistance();
    for (auto i = static_cast<std::size_t>(tile); i < legs.size(); ++i) {
        distance -= i == static_cast<std::size_t>(tile) ? 0.5f * legs[i].length : legs[i].length;
    }
    return std::max(distance, 0.0f);
}

} // namespace traffic
