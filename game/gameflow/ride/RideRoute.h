#pragma once
// RideRoute: turns the description of the ride into the tiles that it leads over, and hands them to the tile loader.
// A route that can't be had as described is replaced by the default one, and the description then tells that.

#include "game/gameflow/ride/RideSystem.h"
#include "game/world/routes/TerrainGenData.h"

#include <string>
#include <vector>

namespace world {
class CustomBounds;
class ITerrainLoadControl;
class NodeItem;
class RoadSetConnector;
class RouteAvaialablityTracker;
class RouteGenTerrainLoader;
class RouteInfo;
class TerrainItem;
class TerrainRouteGenerator;
enum class TerrainRouteGenErrorCode : int;
struct RouteGenTerrainInput;
} // namespace world

namespace gameflow {

class RideRoute : public RideSystem {
    COMPONENT(RideRoute, RideSystem)

public:
    using Route = std::vector<world::TerrainGenData>;

    engine::Ref<world::RouteGenTerrainLoader> _routeGenTerrainLoader; // the first of the scene when it isn't set
    engine::Ref<world::RouteInfo> _routeInfo;
    engine::Ref<world::TerrainRouteGenerator> _terrainRouteGenerator;
    engine::Ref<world::RouteAvaialablityTracker> _routeAvaialablityTracker;
    engine::Ref<world::RoadSetConnector> _roadSetConnector; // the roads of the tiles that are there
    engine::Ref<world::CustomBounds> _cameraBounds;         // how far around the bus there are tiles
    FIELDS(_routeGenTerrainLoader, _routeInfo, _terrainRouteGenerator, _routeAvaialablityTracker, _roadSetConnector,
           _cameraBounds)

    // `gate` says when the next tile may come.
    engine::Routine ResolveRouteAndStartStreaming(bool useSaveData, engine::Ref<world::ITerrainLoadControl> gate);
    engine::Event<const Route&> OnResolved; // before its first tile comes
    // Whatever came of it.
    bool IsRouteResolved() const { return _routeResolved; }
    void MarkRouteResolved() { _routeResolved = true; }

    const Route& GetFullRoute() const;
    // Metres from the source to the destination, as the job's card says them.
    float GetDistance() const;
    // The way between two cities counts in full, though its tiles are shorter.
    float GetKilometresPerMetre() const;

protected:
    void Bind() override;

private:
    friend struct TestAccess;

    world::RouteGenTerrainInput ChooseYards(const Route& route) const; // the stands and the depot that the job names
    Route ChooseRoute(bool useSaveData);
    Route ResolveGeneratedRoute(bool useSaveData);
    world::TerrainRouteGenErrorCode Generate(const std::vector<engine::Ref<world::TerrainItem>>& places,
                                             bool useSaveData, Route& route);
    bool TryUseCuratedRoute(Route& route, std::string& reason);
    void FitToCities(Route& route);
    Route GetDefaultTerrainGenData(const std::string& reason);
    void ApplyRestStopRequirementToGeneratedRoute(Route& route);

    bool TryInitializeRoute(Route& route);
    int FindDestination(const Route& route);
    bool TryPreflightInitialTerrain(Route& route, int flaggedCount);

    bool _routeResolved = false;
};

} // namespace gameflow
