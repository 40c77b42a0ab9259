#pragma once
// RouteInfo: the map of the country as a graph: every city and every stretch of highway between two is a TerrainItem
// with a NodeItem. Says which way leads from one place to another, how long it is, and which ids belong together.
//
//   RouteInfo& map = *Instantiate(*Resources::LoadTemplate("World/Map Places")).GetComponent<RouteInfo>();
//   map.Init();
//   NodePath path;
//   if (map.TryGetPathInstant(TerrainID::Chennai, TerrainID::Salem, path)) ...
//
// A ride isn't as long as the way on the map: GetNoOfTerrainBetween says how many tiles it has.

#include "game/world/ids/WorldIds.h"
#include "game/world/map/PathFinder.h"
#include "game/world/map/TerrainItem.h"
#include "game/world/regions/RegionSO.h"

#include <map>
#include <vector>

namespace world {

class RouteInfo : public engine::Component {
    COMPONENT(RouteInfo, Component)

public:
    using Place = engine::Ref<TerrainItem>;
    using Places = std::vector<Place>;

    static constexpr float AVERAGE_LENGTH_SCALED_TO_REAL_DISTANCE = 50'000.0f; // metres that a tile stands for
    static constexpr int MINIMUM_NO_OF_TERRAINS = 3;                           // tiles of the shortest ride

    engine::Ref<PathFinder> _pathFinder;
    engine::Ref<TerrainItemInfo> _terrainItemInfo;
    FIELDS(_pathFinder, _terrainItemInfo)

    // Once the places stand; finds them anew when it is called again.
    void Init();
    void InitializeCaches();

    engine::Ref<PathFinder> GetPathFinder() const { return _pathFinder; }
    engine::Ref<TerrainItemInfo> GetTerrainItemInfo() const { return _terrainItemInfo; }
    const Places& GetAllTerrainItems() const { return _terrainItemInfo->GetAllTerrainItems(); }

    // --- Ids ---

    bool TryGetTerrainId(CityID city, TerrainID& terrain);
    bool TryGetCityId(TerrainID terrain, CityID& city);
    bool TryGetTerrainItem(CityID city, Place& item);
    bool TryGetTerrainItem(TerrainID terrain, Place& item); // a missing one is logged
    bool TryGetTerrainItem(const NodeItem& node, Place& item) const;
    bool TryGetAllCitiesTerrainItem(Places& cities);
    bool TryGetTerrainIdOfTheState(int stateID, RegionSO& regions, std::vector<TerrainID>& terrains);

    // --- Ways ---

    // False when there is no way.
    bool TryGetPathInstant(TerrainID source, TerrainID destination, NodePath& path);

    // Keeps the way as the full route, and gives those of its places that are registered as loaded.
    NodePath InitializePath(TerrainID source, TerrainID destination);
    const NodePath& GetFullRoute() const { return _fullRoute; }
    NodePath GetPossiblePath() const;
    void RegisterRouteAsLoaded(TerrainID terrain);
    void UnregisterRouteAsLoaded(TerrainID terrain);

    // --- Lengths ---

    // In metres. Adds up how far each place is from the start, so that it grows faster than the way, and differs by
    // which end it is measured from. Right only until the next search.
    static float GetDistanceFromPath(const NodePath& path);
    float GetDistanceBetween(TerrainID source, TerrainID destination); // 0 for places that aren't on the map

    static int GetNoOfTerrainsFromDistance(float metres);
    static int GetNoOfTerrainsFromPath(const NodePath& path);
    int GetNoOfTerrainBetween(TerrainID source, TerrainID destination); // 0 for places that aren't on the map
    static float GetDistanceFromNoOfTerrains(int noOfTerrains);
    static float GetTravelTimeForDistance(float metres); // seconds

    // Places from one to the other, at least 3.
    int GetDepth(TerrainID source, TerrainID destination);

    // For authors: logs ids that two places have.
    void Validate();

private:
    void NeedCaches();
    const NodePath& FindPath(TerrainID source, TerrainID destination); // empty for places that aren't on the map

    bool _cacheInitialized = false;
    std::map<TerrainID, Place> _terrainIdToItemCache;
    std::map<CityID, Place> _cityIdToTerrainItemCache;
    std::map<TerrainID, CityID> _terrainIdToCityIdCache;
    Places _cityTerrainItemsCache;

    Places loadedRoutes;
    NodePath _fullRoute;
};

} // namespace world
