#pragma once
// RouteAvaialablityTracker: how much of the route is there yet, and so, to where the bus can be led for now.

#include "engine/scene/Component.h"
#include "game/world/routes/TerrainGenData.h"

#include <string_view>
#include <vector>

namespace world {

GAME_ENUM(DestinationStatus, int, None, RealDestination, IntermediaryDestinations, RestStop)

class RouteAvaialablityTracker : public engine::Component {
    COMPONENT(RouteAvaialablityTracker, Component)

public:
    static constexpr float AVERAGE_LENGTH_SCALED_TO_REAL_DISTANCE = 50'000.0f; // metres that a tile stands for

    void Initialize(std::vector<TerrainGenData> fullRoutes, int destinationIndex);
    const std::vector<TerrainGenData>& GetFullRoute() const { return _fullRoute; }

    // By generatedTerrainID, as each tile comes and goes.
    void RegisterRouteAsLoaded(std::string_view generatedTerrainID);
    void UnregisterRouteAsLoaded(std::string_view generatedTerrainID);

    // The last tile of the route that is loaded, and what lies there. Null when none is loaded.
    DestinationStatus TryGetPossibleDestinationTerrainItem(const TerrainGenData*& dest) const;
    // Metres of the journey that aren't loaded yet; the tiles at both ends count half.
    float GetRemainingTerrainLength() const;

    // Null when there is none; a missing id is logged.
    const TerrainGenData* TryGetTerrainGenData(std::string_view generatedTerrainID) const;
    const TerrainGenData* TryGetTerrainGenDataByTerrainID(std::string_view terrainID) const;

private:
    int FindIndex(std::string_view generatedTerrainID) const;
    int GetLastLoadedIndex() const;

    std::vector<TerrainGenData> _fullRoute;
    std::vector<int> _loadedRoutes; // places in the full route
    int _destinationIndex = -1;
};

} // namespace world
