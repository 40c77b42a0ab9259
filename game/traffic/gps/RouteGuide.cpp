#include "game/traffic/gps/RouteGuide.h"

#include "game/traffic/graph/LocalPathCollection.h"
#include "game/world/routes/TileWay.h"

namespace traffic {

COMPONENT_CODE(RouteGuide)

void RouteGuide::WhenCreated() {
    gps->NoPathAvailable.Add(this, &RouteGuide::HandleNoPath);
    loader->OnTerrainLoad.Add(this, [this](world::AssignedTerrainInfo&, world::TerrainRoot&) { FollowTiles(); });
}

void RouteGuide::Lead() {
    _isLed = true;
    if (int end = noWaypoint; TryFindEnd(end)) {
        gps->SetDestination(end);
    }
}

// The way so far stays as it is, and with it what the driver sees.
void RouteGuide::FollowTiles() {
    int end = noWaypoint;
    if (_isLed && TryFindEnd(end) && !gps->ExtendRoute(end)) {
        gps->SetDestination(end);
    }
}

void RouteGuide::FindLegs() {
    for (const world::BoundsAndTerrainInfo& tile : loader->GetBoundsAndTerrainInfos()) {
        const world::TileWay way = world::TileWay::Find(*tile.assignedTerrainInfo);
        _legs.push_back({way.waypoints.empty() ? noWaypoint : way.waypoints.back(), way.length});
    }
}

// Where the last tile that is there ends, or the bay on it.
bool RouteGuide::TryFindEnd(int& waypoint) {
    if (_legs.empty()) {
        FindLegs();
    }
    const std::vector<world::BoundsAndTerrainInfo>& tiles = loader->GetBoundsAndTerrainInfos();
    float beyond = 0.0f;
    for (std::size_t i = tiles.size(); i-- > 0;) {
        const engine::Ref<engine::SceneObject> root = tiles[i].assignedTerrainInfo->sceneRootTransform;
        const auto paths = root ? root->GetComponent<LocalPathCollection>() : nullptr;
        if (paths && _legs[i].lastWaypoint != noWaypoint) {
            const int pathId = LocalPathCollection::GetPlacementPathId(paths->_entries.at(0).asset, root);
            waypoint = GlobalWaypointIdUtility::Pack(pathId, _legs[i].lastWaypoint);
            _beyond = beyond;
            return pathId >= 0;
        }
        beyond += _legs[i].length;
    }
    return false;
}

} // namespace traffic
