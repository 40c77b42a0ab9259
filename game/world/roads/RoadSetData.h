#pragma once
// RoadSetData: the roads of a loaded tile as the ride sees them, on the tile's top object: where they leave it, and
// where a bus begins or ends its way. Its numbers and places are those of the tile that isn't turned until they are
// brought up to date: ModifyTerrainMergeItemRotation once, UpdatePositions whenever the tile has moved.

#include "engine/maths/Quaternion.h"
#include "game/world/roads/BuildingIdentifier.h"
#include "game/world/roads/SpawnNodeItem.h"
#include "game/world/roads/TerrainMergeItem.h"

#include <functional>
#include <utility>
#include <vector>

namespace world {

class RoadSetData : public engine::Component {
    COMPONENT(RoadSetData, Component)

public:
    engine::Ref<engine::SceneObject> _commonNodeItemParent;
    std::vector<engine::Ref<ZelTerrainMergeItem>> _terrainMergeItems; // one a side at most
    engine::Ref<SpawnNodeItem> _defaultSpawnNodeItem;
    engine::Vector3 orginalPosition; // of the tile when the waypoints of its road ends were last right
    engine::Quaternion orginalRotation;
    FIELDS(_commonNodeItemParent, _terrainMergeItems, _defaultSpawnNodeItem, orginalPosition, orginalRotation)

    // Finds the spawn nodes: again after buildings were placed.
    void InitializeReferences();
    const std::vector<engine::Ref<SpawnNodeItem>>& GetSpawnNodes() const { return _spawnNodes; }
    // Leaves out those that a ride can't use, as it goes another way.
    void KeepSpawnNodes(const std::function<bool(const SpawnNodeItem&)>& isUsable);

    const std::vector<engine::Ref<ZelTerrainMergeItem>>& GetTerrainMergeItems() const { return _terrainMergeItems; }
    // A missing one is logged.
    bool TryGetTerrainMergeItem(TerrainMergeDirection direction, engine::Ref<ZelTerrainMergeItem>& item) const;

    // Turns what depends on sides by the tile's rotation in degrees; once a loaded tile.
    void ModifyTerrainMergeItemRotation(int rotation);
    void ModifyRoadBlockAndRoadDirectionBoard(int rotation);
    void UpdatePositions();

    // Where the bus begins: by kind of building, any of several or the first. The first answer stays the tile's answer,
    // whatever is asked for later; the default node when there is none.
    engine::Ref<SpawnNodeItem> GetSpawnNode(ResourceID typeOfBuilding, bool randomizeFactoryLocation);
    // Where passengers board: none when there is no such building.
    engine::Ref<SpawnNodeItem> GetSourceNode(ResourceID typeOfBuilding, bool randomizeFactoryLocation);

private:
    using BuildingsAndNodes = std::vector<std::pair<engine::Ref<BuildingIdentifier>, engine::Ref<SpawnNodeItem>>>;

    void ValidateTerrainMergeItems() const;
    BuildingsAndNodes GetIdentifierToNodeMap(ResourceID typeOfBuilding) const;
    engine::Ref<SpawnNodeItem> FindNearestNode(engine::Vector3 place) const;
    engine::Ref<SpawnNodeItem> TakeNode(ResourceID typeOfBuilding, bool randomizeFactoryLocation);

    std::vector<engine::Ref<SpawnNodeItem>> _spawnNodes;
    engine::Ref<SpawnNodeItem> _chosenSpawnNodeItem;
};

} // namespace world
