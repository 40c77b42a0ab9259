#pragma once
// TerrainPresets: what the country is like: dry, green, by the sea, in the hills. EnvironmentPresetInfo lists the kinds
// in such an order that a road from one to another passes those between them. It is the data asset "World/Landscapes".

#include "engine/assets/DataAsset.h"
#include "engine/core/Enum.h"
#include "engine/maths/Color.h"
#include "game/world/tiles/TilePlan.h"

#include <string>
#include <vector>

namespace world {

// What the ground looks like: what its pictures are multiplied with, how much of it is grass, and how much the sun has
// bleached the roads.
struct TerrainTextures {
    engine::Color soil = engine::Color::White();
    engine::Color turf = engine::Color::White();
    engine::Color crops = engine::Color::White();
    engine::Color harvest = engine::Color::Clear(); // the crop that this country is known for; alpha: its share
    float grass = 0.5f;                             // 0..1, the rest is soil
    float bleached = 0.5f;                          // 0..1
    RECORD(TerrainTextures, soil, turf, crops, harvest, grass, bleached)

    bool operator==(const TerrainTextures&) const = default;
};

struct TreeSO {
    std::vector<PlantKind> treeTypes; // the spots that it is for
    std::string treePath;             // of its models, "Trees/Mango"
    float percentage = 1.0f;          // among those for the same spots
    RECORD(TreeSO, treeTypes, treePath, percentage)
};

struct TerrainPresetSO {
    int terrainPresetID = 0; // tables choose by it among those of one kind
    TerrainTextures terrainTextures;
    RECORD(TerrainPresetSO, terrainPresetID, terrainTextures)
};

struct TerrainPresetBaseSO {
    TerrainPresetType terrainPresetType = TerrainPresetType::Very_Green;
    std::vector<TerrainPresetSO> terrainPresetSOs;
    std::vector<TreeSO> terrainTrees;
    RECORD(TerrainPresetBaseSO, terrainPresetType, terrainPresetSOs, terrainTrees)

    // The first one when there is none with this id.
    const TerrainPresetSO& GetTerrainPresetSO(int terrainPresetID) const;
};

class EnvironmentPresetInfo : public engine::DataAsset {
    DATA_ASSET(EnvironmentPresetInfo, DataAsset)

public:
    std::vector<TerrainPresetBaseSO> terrainPresetBaseSOs;
    FIELDS(terrainPresetBaseSOs)

    static const EnvironmentPresetInfo& Get();

    // One that is missing is logged once; the first one stands in for it.
    const TerrainPresetBaseSO& GetTerrainPresetBaseSO(TerrainPresetType type) const;
    // What lies half way between the two.
    const TerrainPresetBaseSO& GetInterpolatedTerrainPresetBaseSO(TerrainPresetType next,
                                                                  TerrainPresetType previous) const;

protected:
    void WhenLoaded() override;

private:
    std::size_t Find(TerrainPresetType type) const;
};

} // namespace world
