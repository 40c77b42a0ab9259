#pragma once
// ResourceTables: with what tiles are dressed, by area and kind of tile. It is the data asset "World/Dressing".
//
// What a city's table lists comes on top of what those of its state and its region list, and the default table closes
// each list: so a tile always has something, and a city without a table looks like the others of its state.

#include "engine/assets/DataAsset.h"
#include "game/world/content/TerrainPresets.h"
#include "game/world/regions/AreaTypeData.h"

#include <span>
#include <string>
#include <vector>

namespace world {

class RegionSO;

// Houses of one kind; there are some for each width of a plot.
struct BuildingPrefabSO {
    std::string buildingPath; // of its models, "Houses/Villa"
    float percentage = 1.0f;  // among those of the same list
    RECORD(BuildingPrefabSO, buildingPath, percentage)
};

// Something to stand on footpaths.
struct PropsSO {
    std::string resourcePath; // of its models, "Props/Bench"
    float percentage = 1.0f;
    RECORD(PropsSO, resourcePath, percentage)
};

// What a part of rails and parapets looks like.
struct MapItemMeshSO {
    std::string meshType;       // "Beam", "Posts" or "Blocks"
    std::string meshObjectPath; // of its model, "Rails/White Blocks"
    RECORD(MapItemMeshSO, meshType, meshObjectPath)
};

struct TierSO {
    std::vector<TerrainType> cityTier; // the kinds of tile that it is for
    int leastFloors = 0;               // of houses, where there are such ones; 0 says nothing about it
    int mostFloors = 0;
    std::vector<BuildingPrefabSO> street;    // in the middle of a town, along its streets
    std::vector<BuildingPrefabSO> behind;    // in the second row
    std::vector<BuildingPrefabSO> outskirts; // where it gets open
    std::vector<PropsSO> props;
    std::vector<MapItemMeshSO> meshes; // those of the smallest area hold
    RECORD(TierSO, cityTier, leastFloors, mostFloors, street, behind, outskirts, props, meshes)
};

struct ResourceTableSO {
    AreaType areaType = AreaType::Default;
    std::string area; // the name of a RegionType, StateID or CityID
    TerrainPresetType terrainPresetType = TerrainPresetType::Very_Green;
    int terrainPresetID = 0;
    std::vector<TierSO> tierSOs;
    std::vector<TreeSO> trees;         // on top of those of the landscape
    std::vector<engine::Color> paints; // of houses: what their own colours are multiplied with; of the smallest area
    std::string temple;                // of its model, "Temples/Sandstone"; that of the smallest area, too
    RECORD(ResourceTableSO, areaType, area, terrainPresetType, terrainPresetID, tierSOs, trees, paints, temple)

    AreaTypeData areaTypeData = {}; // made at run time of the first two
};

class ResourceTableInfo : public engine::DataAsset {
    DATA_ASSET(ResourceTableInfo, DataAsset)

public:
    std::vector<ResourceTableSO> resourceTables; // the first one is the default
    FIELDS(resourceTables)

    static const ResourceTableInfo& Get();

    const ResourceTableSO& GetDefaultResourceTable() const { return resourceTables.front(); }
    // That of the smallest area which has one, of those around it too; at last the default one. `areas` are those of
    // RegionSO::GetAreas.
    const ResourceTableSO& GetResourceTableSO(std::span<const AreaTypeData> areas) const;
    // Those of the smallest area that has some, see ResourceTableSO.
    const std::vector<engine::Color>& GetPaints(std::span<const AreaTypeData> areas) const;
    const std::string& GetTemple(std::span<const AreaTypeData> areas) const;
    // The tiers for this kind of tile, those of the smallest area first and the default one last.
    std::vector<const TierSO*> GetTiers(std::span<const AreaTypeData> areas, TerrainType tile) const;

protected:
    void WhenLoaded() override;
};

// One of a list by the percentages; `chance` is 0..1. The list must not be empty.
template <class T>
const T& ChooseByPercentage(const std::vector<T>& from, float chance) {
    float all = 0.0f;
    for (const T& each : from) {
        all += each.percentage;
    }
    float left = chance * all;
    for (const T& each : from) {
        left -= each.percentage;
        if (left < 0) {
            return each;
        }
    }
    return from.back();
}

} // namespace world
