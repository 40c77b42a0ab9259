#pragma once
// TerrainRoot: the top object of every tile. TerrainIDMarker says which tile of the route it became.

#include "engine/scene/Component.h"

#include <string>

namespace world {

class TerrainRoot : public engine::Component {
    COMPONENT(TerrainRoot, Component)

public:
    // Once the tile lies at its place.
    engine::Event<> OnInitialized;

    void InitializeReferences() { OnInitialized.Raise(); }
};

class TerrainIDMarker : public engine::Component {
    COMPONENT(TerrainIDMarker, Component)

public:
    std::string terrainID; // of the place on the map
    std::string generatedTerrainID;
    FIELDS(terrainID, generatedTerrainID)
};

} // namespace world
