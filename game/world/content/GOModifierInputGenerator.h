#pragma once
// GOModifierInputGenerator: works out for each tile of a route with what it is dressed, before the first one is laid.
// See RouteLandscapes.h for the land around them.

#include "game/world/content/ResourceTables.h"

#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

namespace world {

class RegionSO;

// Which stand and which depot a town has, see YardLook.
struct TownYards {
    ResourceID busStand = ResourceID::BusStand_01;
    ResourceID depot = ResourceID::Bus_Depot_1;
};

struct GOInputGeneratorInitalizationData {
    std::string generatedTerrainID;
    AreaTypeData areaTypeData;
    TerrainType terrainType = TerrainType::None;
    std::string terrainPrefabID = {};                             // of the tile; none while it is being chosen
    TownYards wantedYards = {ResourceID::None, ResourceID::None}; // of a ride; else the town's own
};

struct GOModifierInputData {
    std::string generatedTerrainID;
    TerrainPresetType landscape = TerrainPresetType::Very_Green;
    TerrainTextures terrainTextures;
    std::map<PlantKind, std::vector<TreeSO>> terrainTrees;    // by the spots that they are for
    std::map<WaysideKind, std::vector<std::string>> waysides; // paths of models, the commonest first; see Roadsides.h
    // Models of landmarks that differ by the part of the country; where one is missing, there is none.
    std::map<LandmarkKind, std::string> landmarks = {{LandmarkKind::Ghats, "Banks/Ghats"}};
    int leastFloors = 1; // of houses, where there are such ones
    int mostFloors = 4;
    std::vector<BuildingPrefabSO> street, behind, outskirts; // see TierSO
    std::vector<PropsSO> props;
    std::vector<MapItemMeshSO> meshes;
    std::vector<engine::Color> paints; // see ResourceTableSO
    std::string temple;
    std::string shelter = "Shelters/Steel"; // of those who wait for a bus beside a highway
    float growth = 1.0f;                    // see TileDescription
    TownYards yards;
};

class GOModifierInputGenerator {
public:
    // In the order of the route; replaces what was there.
    void Initialize(const std::vector<GOInputGeneratorInitalizationData>& tiles, RegionSO& regions,
                    const ResourceTableInfo& tables, const EnvironmentPresetInfo& landscapes);

    // Null for a tile that isn't of the route.
    std::shared_ptr<const GOModifierInputData> TryGetModifierInputData(std::string_view generatedTerrainID) const;

    // For a tile that belongs to no route.
    static const GOModifierInputData& GetDefault(TerrainType terrainType);

private:
    std::vector<std::shared_ptr<const GOModifierInputData>> _gOModifierInputDatas;
};

} // namespace world
