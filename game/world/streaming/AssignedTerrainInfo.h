#pragma once
// AssignedTerrainInfo: what is known of a tile of the route, on the object that stands at its place from the route's
// beginning to its end. The tile itself comes and goes.

#include "engine/scene/Component.h"
#include "game/world/routes/TerrainPrefab.h"

#include <string>
#include <vector>

namespace world {

class AssignedTerrainInfo : public engine::Component {
    COMPONENT(AssignedTerrainInfo, Component)

public:
    std::string terrainID; // of the place on the map: the name of a TerrainID
    TerrainType terrainType = TerrainType::None;
    std::string generatedTerrainID;                  // the tile's own, within its route
    std::vector<TerrainMergeData> terrainMergeDatas; // as the tile lies
    int rotation = 0;                                // degrees to the right: 0, 90, 180 or 270
    int sceneIndex = -1;
    bool loadedScene = false; // from when the tile is announced until it is about to go
    TerrainMergeDirection exitDirection = TerrainMergeDirection::None;
    TerrainMergeDirection entryDirection = TerrainMergeDirection::None;
    ConnectingRoadType exitConnectingRoadType = ConnectingRoadType::None;
    ConnectingRoadType entryConnectingRoadType = ConnectingRoadType::None;
    engine::Ref<engine::SceneObject> sceneRootTransform; // the tile's top object while it is loaded
    FIELDS(terrainID, terrainType, generatedTerrainID, terrainMergeDatas, rotation, sceneIndex, loadedScene,
           exitDirection, entryDirection, exitConnectingRoadType, entryConnectingRoadType, sceneRootTransform)
};

} // namespace world
