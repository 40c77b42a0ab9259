#pragma once
// TerrainPrefab: a tile as routes see it: its kind, the sides on which roads leave it, and the scene that it is. Each
// can be laid in four rotations, which are its TerrainPrefabData. TerrainPrefabInfo lists them all.

#include "engine/assets/DataAsset.h"
#include "engine/maths/Vector.h"
#include "game/world/tiles/TerrainTypes.h"

#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

namespace world {

// Where a road leaves a tile.
struct TerrainMergeData {
    TerrainMergeDirection mergeDirection = TerrainMergeDirection::None;
    ConnectingRoadType connectingRoadType = ConnectingRoadType::None;
    engine::Vector3 connectionPosition; // on the edge, in metres from the tile's middle
    RECORD(TerrainMergeData, mergeDirection, connectingRoadType, connectionPosition)

    std::string ToString() const;
};

// A tile in one of its rotations.
struct TerrainPrefabData {
    std::string terrainPrefabID;
    TerrainType terrainType = TerrainType::None;
    int rotation = 0; // degrees to the right: 0, 90, 180 or 270
    std::vector<TerrainMergeData> terrainMergeDatas;
    bool hasRestStop = false;
    RECORD(TerrainPrefabData, terrainPrefabID, terrainType, rotation, terrainMergeDatas, hasRestStop)

    // Of the first road on that side.
    ConnectingRoadType GetConnectingRoadType(TerrainMergeDirection direction) const;
    // Whether a road of this type that leads to `direction` can go on here.
    bool ContainsEntryFor(TerrainMergeDirection direction, ConnectingRoadType connectingRoadType) const;
    bool TryGetTerrainMergeData(TerrainMergeDirection direction, TerrainMergeData& data) const;
    std::string ToString() const;
};

using TerrainPrefabVariants = std::vector<std::shared_ptr<const TerrainPrefabData>>;

class TerrainPrefab : public engine::DataAsset {
    DATA_ASSET(TerrainPrefab, DataAsset)

public:
    static constexpr int TERRAIN_SIZE = 1024;                  // metres
    static constexpr int NEARBY_TERRAIN_CHECKER_RADIUS = 1074; // between the middles of neighbours, at most

    std::vector<TerrainMergeData> terrainMergeDatas; // not rotated
    TerrainType terrainType = TerrainType::None;
    std::string _terrainPrefabID; // the name of a TerrainPrefabID
    int _sceneIndex = -1;
    bool _hasRestStop = false;
    FIELDS(terrainMergeDatas, terrainType, _terrainPrefabID, _sceneIndex, _hasRestStop)

    const std::string& GetTerrainPrefabID() const { return _terrainPrefabID; }
    int GetSceneIndex() const { return _sceneIndex; }
    bool HasRestStop() const { return _hasRestStop; }

    // By rotation: 0, 90, 180, 270.
    TerrainPrefabVariants InitializeTerrainPrefabData() const;

    bool ContainsEntryFor(TerrainMergeDirection direction) const;
    ConnectingRoadType GetConnectingRoadType(TerrainMergeDirection direction) const;
    // The side of any road but those on the given sides; None when there is no other.
    TerrainMergeDirection GetRandomExitDirectionOtherThan(std::span<const TerrainMergeDirection> directions) const;
};

class TerrainPrefabInfo : public engine::DataAsset {
    DATA_ASSET(TerrainPrefabInfo, DataAsset)

public:
    std::vector<engine::Ref<TerrainPrefab>> _terrainPrefabs;
    FIELDS(_terrainPrefabs)

    // The one with all tiles of the world.
    static engine::Ref<TerrainPrefabInfo> Load();
    static void Register();

    const std::vector<engine::Ref<TerrainPrefab>>& GetTerrainPrefabs() const { return _terrainPrefabs; }
    // A missing one is logged.
    bool TryGetTerrainPrefab(std::string_view terrainPrefabID, engine::Ref<TerrainPrefab>& terrainPrefab) const;
    bool TryGetTerrainPrefab(TerrainType terrainType, std::vector<engine::Ref<TerrainPrefab>>& terrainPrefabs) const;
    TerrainPrefabVariants GetAllTerrainPrefabData() const;
};

} // namespace world
