#include "game/traffic/gps/RouteGuide.h"

#include "game/traffic/graph/LocalPathCollection.h"
#include "game/traffic/graph/RuntimePathMergeSystem.h"

#include <algorithm>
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
}

// The way so far stays as it is, and with it what the driver sees.
void RouteGuide::Extend() {
    _isLeading = true;
    int end = noWaypoint;
    if (!TryFindEnd(end)) {
        return;
    }
    if (!gps->ExtendRoute(end)) {
        LeadAnew(end);
    }
}

const std::vector<world::TileWay>& RouteGuide::GetLegs() {
    if (_legs.empty()) {
        for (const BoundsAndTerrainInfo& tile : loader->GetBoundsAndTerrainInfos()) {
            _legs.push_back(world::TileWay::Find(*tile.assignedTerrainInfo));
        }
    }
    return _legs;
}

// Through a tile, or to the bay on the last one. Empty until the tile is there.
std::vector<int> RouteGuide::FindLeg(std::size_t tile) {
    const Ref<engine::SceneObject> root =
        loader->GetBoundsAndTerrainInfos()[tile].assignedTerrainInfo->sceneRootTransform;
    const auto paths = root ? root->GetComponent<LocalPathCollection>() : nullptr;
    if (!paths) {
        return {};
    }
    const int roads = LocalPathCollection::GetPlacementPathId(paths->_entries.at(0).asset, root);
    std::vector<int> leg = GetLegs()[tile].waypoints;
    std::ranges::transform(leg, leg.begin(), [=](int each) { return GlobalWaypointIdUtility::Pack(roads, each); });
    return leg;
}

// The lane at the place. Or else the exit of the last tile that is there.
bool RouteGuide::TryFindEnd(int& waypoint) {
    const Ref<RuntimePathMergeSystem> graph = RuntimePathMergeSystem::GetInstance();
    if (_place) {
        constexpr float reach = 30.0f; // metres
        return graph->GetPathQuery()->TryGetNearestWaypoint(*_place, reach, waypoint, WaypointType::Vehicle);
    }
    for (std::size_t i = GetLegs().size(); i-- > 0;) {
        if (const std::vector<int> leg = FindLeg(i); !leg.empty()) {
            waypoint = leg.back();
            return graph->TryGetWaypoint(waypoint) != nullptr;
        }
    }
    return false;
}

// What a way has left from where it comes nearest to a place.
static float MeasureFrom(Vector3 place, const std::vector<int>& way) {
    const Ref<RuntimePathMergeSystem> graph = RuntimePathMergeSystem::GetInstance();
    float nearest = engine::infinity;
    float left = 0.0f;
    Vector3 before;
    for (const int id : way) {
        const RuntimeWaypoint* waypoint = graph->TryGetWaypoint(id);
        if (!waypoint) {
            continue;
        }
        const Vector3 here = waypoint->worldPosition;
        const float beside = Distance(here, place);
        left = beside < nearest ? beside : left + Distance(before, here);
        nearest = std::min(nearest, beside);
        before = here;
    }
    return left;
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
            return length + (i + 1 < tiles.size() ? MeasureFrom(place, FindLeg(i)) : 0.0f);
        }
        length += GetLegs()[i].length;
    }
    return 0.0f;
}

// While a new way is searched for, the old one leads on.
float RouteGuide::GetDistance() {
    int end = noWaypoint;
    if (gps->TryGetRouteEnd(end) && end != _end && RuntimePathMergeSystem::GetInstance()->TryGetWaypoint(end)) {
        _end = end;
        _beyond = MeasureBeyond(end);
    }
    return gps->GetDistance() + _beyond;
}

float RouteGuide::GetWholeLength() {
    float length = 0.0f;
    for (const world::TileWay& leg : GetLegs()) {
        length += leg.length;
    }
    return length;
}

std::vector<world::Journey::Halt> RouteGuide::FindHalts() {
    std::vector<world::Journey::Halt> halts;
    float left = GetWholeLength();
    for (const world::TileWay& leg : GetLegs()) {
        if (leg.hasRestStop) {
            halts.push_back({left - leg.toRestStop});
        }
        if (leg.toFuelStation < engine::infinity) {
            halts.push_back(world::Journey::Halt::Passed(left - leg.toFuelStation));
        }
        left -= leg.length;
    }
    return halts;
}

// To where the bus comes onto a tile that is still to come.
float RouteGuide::GetDistanceToTile(std::size_t tile) {
    float distance = GetDistance();
    for (std::size_t i = tile; i < GetLegs().size(); ++i) {
        distance -= GetLegs()[i].length;
    }
    return distance;
}

float RouteGuide::GetDistanceToRestStop(int tile) {
    const auto index = static_cast<std::size_t>(tile);
    return std::max(GetDistanceToTile(index) + GetLegs()[index].toRestStop, 0.0f);
}

float RouteGuide::MeasureToFuelStation(int tile) {
    const std::vector<world::TileWay>& legs = GetLegs();
    for (auto i = static_cast<std::size_t>(tile); i < legs.size(); ++i) {
        if (legs[i].toFuelStation < engine::infinity) {
            return std::max(GetDistanceToTile(i) + legs[i].toFuelStation, 0.0f);
        }
    }
    return engine::infinity;
}

} // namespace traffic
