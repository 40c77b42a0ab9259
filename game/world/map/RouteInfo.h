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

#include "game/foundation/structures/TreeNode.h"
#include "game/world/ids/WorldIds.h"
#include "game/world/map/PathFinder.h"
#include "game/world/map/TerrainItem.h"
#include "game/world/regions/RegionSO.h"

#include <functional>
#include <map>
#include <memory>
#include <vector>

namespace world {

// Says over which places a search may lead, as cities in which the company has an office.
class IRouteInfoNodeFilter {
public:
    virtual bool CanAddTerrainNodeToPath(TerrainItem& place) = 0;

protected:
    ~IRouteInfoNodeFilter() = default;
};

struct TerrainItemAndDistance {
    engine::Ref<TerrainItem> terrainItem;
    float distanceInMeters = 0.0f;
};

// What lies around a place: the cities, nearest first, and all places in the order in which roads lead to them.
struct NearbyCities {
    foundation::TreeNode<engine::Ref<TerrainItem>> tree; // its root is where the search began
    std::vector<TerrainItemAndDistance> cities;
};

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

    // --- What lies around ---

    using Nearby = std::shared_ptr<const NearbyCities>; // null for a place that isn't on the map

    // Over at most `maxDepth` places; -1 is no limit. A place keeps its first answer, whatever depth and filter are
    // asked for later: code that needs others asks in layers.
    Nearby GetNearbyCitiesFor(TerrainID start, int maxDepth = -1, IRouteInfoNodeFilter* filter = nullptr);
    // The same over several frames, with at most `stepsPerFrame` places in each, and never kept.
    engine::Routine GetNearbyCitiesForAsync(TerrainID start, std::function<void(Nearby)> callback, int maxDepth,
                                            IRouteInfoNodeFilter* filter, int stepsPerFrame);
    // `maxLayers` counts cities only: 1 is the next city on each road. Never kept.
    Nearby GetNearbyCitiesInLayersFor(TerrainID start, IRouteInfoNodeFilter* filter = nullptr, int maxLayers = -1);

    // Cities with an office that can be reached without passing one that has none.
    std::vector<TerrainID> GetNearbyUnlockedCities(TerrainID start, int maxDepth,
                                                   const std::function<bool(TerrainID)>& isBranchOfficeBought);

    // The way that is shortest on the map, whichever end it is measured from. False when there is none.
    bool TryGetStableRouteMetrics(TerrainID source, TerrainID destination, NodePath& path, int& cityHops,
                                  float& mapDistance);
    bool HasStableRoute(TerrainID source, TerrainID destination);
    // The hops to each city that roads lead to, in one search.
    std::map<TerrainID, int> GetCityHops(TerrainID source);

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

    std::map<TerrainID, Nearby> _cachedNearbyCities;

    Places loadedRoutes;
    NodePath _fullRoute;
};

} // namespace world
