#pragma once
// TerrainRouteGenerator: turns the way between two cities of the map into a chain of tiles. The first city lies in cell
// (0, 0); highways run on from there, sooner straight than not, and never into a tile that lies already; the other city
// comes last. A way that was ridden before, or back, has the same tiles again.
//
//   generator.Init();                                              // once a ride
//   std::vector<TerrainGenData> route;
//   generator.TryGenerateTerrainGenData(places, 5, route, true, false, false);

#include "engine/scene/Component.h"
#include "game/world/map/TerrainItem.h"
#include "game/world/regions/RegionSO.h"
#include "game/world/routes/TerrainGenData.h"

#include <span>
#include <string_view>
#include <vector>

namespace world {

class NodeItem;
class RouteInfo;
struct TerrainPrefabSaveData;

GAME_ENUM(TerrainRouteGenErrorCode, int, None, ReferencesNotAssigendInInspector, InputPathError,
          ExitDirectionNotSetForIntermediateTerrain, CouldNotLoadFromSaveData)

class TerrainRouteGenerator : public engine::Component {
    COMPONENT(TerrainRouteGenerator, Component)

public:
    using Route = std::vector<TerrainGenData>;
    using Places = std::vector<engine::Ref<TerrainItem>>;

    engine::Ref<RegionSO> _regionSO;
    engine::Ref<TerrainPrefabInfo> _terrainPrefabInfo;
    float _straightDirectionPriorityPercent = 0.6f; // chance to go straight on; it falls with each tile that does
    Route _defaultTerrainGenData;                   // what is ridden when no other route can be had
    FIELDS(_regionSO, _terrainPrefabInfo, _straightDirectionPriorityPercent, _defaultTerrainGenData)

    // With the tables of the world, and a short way out of the map's first city to fall back on.
    static TerrainRouteGenerator& Add(engine::SceneObject& object, const Places& cities);

    void Init();

    // Whatever the code, the route can be ridden: it is the default one when none could be made. A stored route whose
    // tiles no longer exist is planned anew. With `useConnectingHighwayLogic` the route turns right after and before
    // its cities; with `useRestStop` one tile in its middle has a rest stop.
    TerrainRouteGenErrorCode TryGenerateTerrainGenData(const Places& path, int noOfTerrains, Route& terrainGenData,
                                                       bool useSaveData, bool useConnectingHighwayLogic,
                                                       bool useRestStop);

    // The route that a job will have there, stored or new, while nothing is written down. The shared random numbers
    // must begin as they will then: see SharedSeed. Empty when there is none.
    Route Foresee(const Places& path, int noOfTerrains, bool useRestStop);

    // The places of a way on the map; those that have none are left out.
    static Places GetPlaces(const std::vector<engine::Ref<NodeItem>>& path, const RouteInfo& map);
    // Whether something is wrong with a route; all of it is logged.
    static bool CheckValidityAndLogErrorsIfAny(const Route& route, int noOfTerrains, bool checkNoOfTerrrains);
    // -1 when the route is too short for one.
    static int GetRestStopIndex(int noOfTerrains);
    // Rides begin and end in cities, so neither end counts.
    static bool HasRoomForRestStop(const Route& route);
    Route GetDefaultTerrainGenData() const;

    // --- The last route ---

    const Route& GetTerrainGenData() const { return _terrainGenData; }
    TerrainRouteGenErrorCode GetErrorCode() const { return _errorCode; }
    // Null when there is none, or when the last route is the default one.
    const TerrainGenData* TryGetTerrainGenData(std::string_view generatedTerrainID) const;
    bool TryGetTerrainIndexInRoute(std::string_view terrainID, int& index) const;

private:
    // One route in the making.
    struct Plan {
        const Places& path;
        int noOfTerrains;
        bool useConnectingHighwayLogic;
        int restStop; // index of its tile, or -1
        Route& tiles;
    };

    bool TryLoadFromSaveData(std::string_view source, std::string_view destination, Route& route) const;
    bool TryLoadTile(const TerrainPrefabSaveData& saved, TerrainGenData& tile) const;

    bool TryGenerate(const Plan& plan);
    void BeginRoute(const Plan& plan, TerrainGenData& tile) const;
    static void EndRoute(const Plan& plan, TerrainGenData& tile);
    bool LayHighway(const Plan& plan, int index, TerrainGenData& tile);
    bool TryGetRandomNextOffset(TerrainMergeDirection entry, std::vector<TerrainMergeDirection>& usableSides,
                                TerrainMergeDirection& side);
    static bool IsColliding(TerrainCell position, TerrainCell step, int noOfTerrains,
                            std::span<const TerrainGenData> laid);
    void AddStates(const Plan& plan) const;
    void AddTiles(const Plan& plan) const;

    float _straightDirectionPriorityPercentCopy = 0.0f;
    int _noOfTerrainsForBias = 0;
    Route _terrainGenData;
    TerrainRouteGenErrorCode _errorCode = TerrainRouteGenErrorCode::None;
};

} // namespace world
