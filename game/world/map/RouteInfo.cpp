/*
 * Translates between city ids, terrain ids and the items that stand for them, and measures ways
 * between terrains. Lookups by id go through caches that are filled by Init or on first need; a
 * way runs over the nodes on the terrain items and belongs to the path finder, which overwrites it
 * at the next search. InitializePath keeps a copy of one route, and the terrains registered as
 * loaded decide which part of it GetPossiblePath returns. Lengths are read from the costs that a
 * search left on the nodes.
 */
#include "game/world/map/RouteInfo.h"

#include "engine/core/Format.h"
#include "game/foundation/logging/DebugLogger.h"
#include "game/world/ids/ZelIdShims.h"

#include <algorithm>

namespace world {

using engine::Ref;
using foundation::DebugLogger;

COMPONENT_CODE(RouteInfo)

static constexpr std::string_view logCategory = "RouteInfo";

template <class Map, class Value>
static bool TryFind(const Map& map, const typename Map::key_type& key, Value& value) {
    const auto place = map.find(key);
    // Written on a miss, too, so that callers do not keep an older value.
    value = place == map.end() ? Value{} : place->second;
    return place != map.end();
}

void RouteInfo::Init() {
    _pathFinder->Reset();
    _terrainItemInfo->Init();
    InitializeCaches();
}

void RouteInfo::InitializeCaches() {
    _terrainIdToItemCache.clear();
    _cityIdToTerrainItemCache.clear();
    _terrainIdToCityIdCache.clear();
    _cityTerrainItemsCache.clear();
    for (const Place& item : GetAllTerrainItems()) {
        const TerrainID terrain = ZelIdShims::ToTerrainID(item->terrainID);
        // When two items share an id, the later one wins; Validate reports such pairs.
        _terrainIdToItemCache[terrain] = item;
        if (!item->IsCity()) {
            continue;
        }
        // A city whose area gives no city id is listed here, yet lookups by city id do not find
        // it.
        _cityTerrainItemsCache.push_back(item);
        const Ref<AreaTypeItem> area = item->GetComponent<AreaTypeItem>();
        CityID city{};
        if (area && ZelIdShims::TryGetCityID(area->area, city)) {
            _cityIdToTerrainItemCache[city] = item;
            _terrainIdToCityIdCache[terrain] = city;
        }
    }
    _cacheInitialized = true;
}

void RouteInfo::NeedCaches() {
    // Items added later stay unknown until InitializeCaches or Init runs again.
    if (!_cacheInitialized) {
        InitializeCaches();
    }
}

// --- Ids ---

bool RouteInfo::TryGetTerrainId(CityID city, TerrainID& terrain) {
    Place item;
    const bool isKnown = TryGetTerrainItem(city, item);
    terrain = isKnown ? ZelIdShims::ToTerrainID(item->terrainID) : TerrainID::None;
    return isKnown;
}

bool RouteInfo::TryGetCityId(TerrainID terrain, CityID& city) {
    NeedCaches();
    return TryFind(_terrainIdToCityIdCache, terrain, city);
}

bool RouteInfo::TryGetTerrainItem(CityID city, Place& item) {
    NeedCaches();
    return TryFind(_cityIdToTerrainItemCache, city, item);
}

bool RouteInfo::TryGetTerrainItem(TerrainID terrain, Place& item) {
    NeedCaches();
    const bool isKnown = TryFind(_terrainIdToItemCache, terrain, item);
    if (!isKnown) {
        DebugLogger::LogError(
            logCategory, engine::Format("[RouteInfo/TryGetTerrainItem]:Terrain Item is not present for {0}", terrain));
    }
    return isKnown;
}

bool RouteInfo::TryGetTerrainItem(const NodeItem& node, Place& item) const {
    item = node.GetComponent<TerrainItem>();
    return bool(item);
}

bool RouteInfo::TryGetAllCitiesTerrainItem(Places& cities) {
    NeedCaches();
    cities = _cityTerrainItemsCache;
    return !cities.empty();
}

bool RouteInfo::TryGetTerrainIdOfTheState(int stateID, RegionSO& regions, std::vector<TerrainID>& terrains) {
    terrains.clear();
    for (const int city : regions.GetCitiesOfTheStates(stateID)) {
        if (TerrainID terrain{}; TryGetTerrainId(static_cast<CityID>(city), terrain)) {
            terrains.push_back(terrain);
        }
    }
    return !terrains.empty();
}

// --- Ways ---

const NodePath& RouteInfo::FindPath(TerrainID source, TerrainID destination) {
    NeedCaches();
    Place from;
    Place to;
    // Looked up straight in the cache, so an unknown id is not logged here. The reset empties the
    // finder's path; without it the previous way would be returned.
    if (!TryFind(_terrainIdToItemCache, source, from) || !TryFind(_terrainIdToItemCache, destination, to)) {
        _pathFinder->Reset();
        return _pathFinder->GetNodeItems();
    }
    return _pathFinder->FindPath(from->GetComponent<NodeItem>(), to->GetComponent<NodeItem>());
}

bool RouteInfo::TryGetPathInstant(TerrainID source, TerrainID destination, NodePath& path) {
    path = FindPath(source, destination);
    // A single node is the destination alone, found when no way leads there or when both ends are
    // the same; it counts as no path, though `path` is filled with it.
    return path.size() > 1;
}

NodePath RouteInfo::InitializePath(TerrainID source, TerrainID destination) {
    _fullRoute = FindPath(source, destination);
    if (_fullRoute.empty()) {
        DebugLogger::LogError(logCategory,
                              "[RouteInfo/Initialize]: Unable to get source or destination terrainitem from setup!");
    }
    return GetPossiblePath();
}

NodePath RouteInfo::GetPossiblePath() const {
    NodePath possible;
    // Keeps the order of the route but can leave gaps: of A, B, C and D with C not loaded, A, B
    // and D remain.
    std::ranges::copy_if(_fullRoute, std::back_inserter(possible), [this](const Ref<NodeItem>& node) {
        Place item;
        return TryGetTerrainItem(*node, item) && std::ranges::find(loadedRoutes, item) != loadedRoutes.end();
    });
    return possible;
}

void RouteInfo::RegisterRouteAsLoaded(TerrainID terrain) {
    // Looks along the route kept by InitializePath, so a terrain that is not on it adds nothing.
    // Registering twice adds the item twice.
    for (const Ref<NodeItem>& node : _fullRoute) {
        Place item;
        if (TryGetTerrainItem(*node, item) && ZelIdShims::ToTerrainID(item->terrainID) == terrain) {
            loadedRoutes.push_back(item);
        }
    }
}

void RouteInfo::UnregisterRouteAsLoaded(TerrainID terrain) {
    // Removes each entry with this id at once, so one call undoes several registrations.
    std::erase_if(loadedRoutes, [&](const Place& item) { return ZelIdShims::ToTerrainID(item->terrainID) == terrain; });
}

// --- Lengths ---

float RouteInfo::GetDistanceFromPath(const NodePath& path) {
    constexpr float metresForCost = 404.0f;
    float cost = 0.0f;
    // Has to run before another search crosses these nodes, as that rewrites their costs.
    for (const Ref<NodeItem>& node : path) {
        cost += node->actualCost;
    }
    return cost * metresForCost;
}

float RouteInfo::GetDistanceBetween(TerrainID source, TerrainID destination) {
    return GetDistanceFromPath(FindPath(source, destination));
}

int RouteInfo::GetNoOfTerrainsFromDistance(float metres) {
    const float tiles = metres / AVERAGE_LENGTH_SCALED_TO_REAL_DISTANCE;
    // Fractions are dropped. NaN fails the comparison and gives the minimum, as do values from a
    // million up; the cast is undefined for numbers that an int cannot hold.
    return tiles > MINIMUM_NO_OF_TERRAINS && tiles < 1e6f ? static_cast<int>(tiles) : MINIMUM_NO_OF_TERRAINS;
}

int RouteInfo::GetNoOfTerrainsFromPath(const NodePath& path) {
    return GetNoOfTerrainsFromDistance(GetDistanceFromPath(path));
}

int RouteInfo::GetNoOfTerrainBetween(TerrainID source, TerrainID destination) {
    const NodePath& path = FindPath(source, destination);
    return path.empty() ? 0 : GetNoOfTerrainsFromPath(path);
}

float RouteInfo::GetDistanceFromNoOfTerrains(int noOfTerrains) {
    return static_cast<float>(noOfTerrains) * AVERAGE_LENGTH_SCALED_TO_REAL_DISTANCE;
}

// This comes to 1.6 for each kilometre: 50000 m give 80.
float RouteInfo::GetTravelTimeForDistance(float metres) { return metres / 1000.0f * 120.0f / 75.0f; }

int RouteInfo::GetDepth(TerrainID source, TerrainID destination) {
    return std::max(static_cast<int>(FindPath(source, destination).size()), MINIMUM_NO_OF_TERRAINS);
}

void RouteInfo::Validate() {
    DebugLogger::LogInfo(logCategory, "[RouteInfo/Validate]: Validate complete, if you see no messages logged after "
                                      "this log, RouteInfo has no duplicate ID's");
    Init();
    std::map<std::string, std::string> names;
    for (const Place& item : GetAllTerrainItems()) {
        const Ref<NodeItem> node = item->GetComponent<NodeItem>();
        // Empty links go first, as the next call follows each link. This writes to the graph:
        // costs set by hand are replaced by distances.
        node->RemoveNull();
        node->RecalcualteAdjacentNodesCost();
        // The first item with an id stays in the map, so a third one is reported against the
        // first, not the second.
        const auto [first, isNew] = names.try_emplace(item->terrainID, item->GetObject().GetName());
        if (!isNew) {
            DebugLogger::LogError(logCategory,
                                  engine::Format("[RouteInfo/Validate]: Terrain id {{ {0} }} assigned for "
                                                 "{{ {1} }} is already present for {2}",
                                                 item->terrainID, item->GetObject().GetName(), first->second));
        }
    }
}

} // namespace world
