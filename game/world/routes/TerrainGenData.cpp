/*
 * Picks the tile for one step of a route. The variants, which are already turned, are narrowed to
 * those that fit the kind of land and the sides where the route comes and goes, then to those with
 * the lowest count in RouteSaveData, and chance decides among the rest. The choice raises that
 * count at once, so the next tile of the same route already sees it.
 */
#include "game/world/routes/TerrainGenData.h"

#include "engine/core/Format.h"
#include "engine/core/Log.h"
#include "game/foundation/helpers/ExtensionMethods.h"
#include "game/world/routes/RouteSaveData.h"

#include <algorithm>
#include <limits>

namespace world {

// Both conditions must hold for the same road: one at the right side with another type doesn't
// count.
bool TerrainGenData::HasMergeData(std::span<const TerrainMergeData> mergeDatas, TerrainMergeDirection direction,
                                  ConnectingRoadType connectingType) {
    return std::ranges::any_of(mergeDatas, [&](const TerrainMergeData& road) {
        return road.mergeDirection == direction &&
               (connectingType == ConnectingRoadType::None || road.connectingRoadType == connectingType);
    });
}

// Of all that fit those that were used least. What was never counted comes in only when nothing else fits.
static TerrainPrefabVariants KeepLeastUsed(const TerrainPrefabVariants& fitting) {
    // Weights of 3, 1, 1 and 2 leave the two variants with 1. A lower weight throws away what was
    // gathered so far, and an equal one joins it. Weights belong to the tile's id, so all four
    // turns of a tile share one.
    TerrainPrefabVariants rarest;
    int lowest = std::numeric_limits<int>::max();
    for (const auto& variant : fitting) {
        const auto* use = RouteSaveData::Instance()->TryGetTerrainSelectionData(variant->terrainPrefabID);
        if (!use || use->weight > lowest) {
            continue;
        }
        if (use->weight < lowest) {
            lowest = use->weight;
            rarest.clear();
        }
        rarest.push_back(variant);
    }
    return rarest.empty() ? fitting : rarest;
}

// A side of None asks for nothing, so the first and the last tile need a road at one side only.
// The rest stop has to match both ways: a tile that has one isn't taken where none is wanted.
TerrainPrefabVariants TerrainGenData::GetFitting(const TerrainPrefabVariants& variants) const {
    const auto leadsTo = [](const TerrainPrefabData& variant, TerrainMergeDirection side, ConnectingRoadType type) {
        return side == TerrainMergeDirection::None || HasMergeData(variant.terrainMergeDatas, side, type);
    };
    TerrainPrefabVariants fitting;
    std::ranges::copy_if(variants, std::back_inserter(fitting), [&](const auto& variant) {
        return variant->terrainType == terrainType && variant->hasRestStop == hasRestStop &&
               leadsTo(*variant, exitDirection, exitConnectingType) &&
               leadsTo(*variant, entryDirection, entyConnectingType);
    });
    return fitting;
}

bool TerrainGenData::TryAddTerrainPrefabData(const TerrainPrefabVariants& variants) {
    if (terrainType == TerrainType::None) {
        engine::Log::Error("[TerrainGenData/AddTerrainPrefabData]: Must set terrainType before calling this method!");
        return false;
    }
    // Stays empty-handed before anything is changed, so a failure neither replaces an earlier
    // choice nor counts a use.
    const TerrainPrefabVariants fitting = GetFitting(variants);
    if (fitting.empty()) {
        engine::Log::Error(engine::Format("[TerrainGenData/AddTerrainPrefabData]: Unable to select terrain prefab data "
                                          "for terrainType : {0}, terrainID : {1}, hasRestStop : {2}",
                                          terrainType, terrainID, hasRestStop));
        return false;
    }
    const TerrainPrefabVariants rarest = KeepLeastUsed(fitting);
    terrainPrefabData = foundation::ExtensionMethods::GetRandomElement(rarest);
    // Needs the choice made above, as it counts by that tile's id. It also saves, except inside
    // RouteSaveData::CountNothing.
    RouteSaveData::Instance()->UpdateTerrainSelectionDataWeight(terrainPrefabData->terrainPrefabID, 1);
    return true;
}

// Equal texts mean the same tile, turned alike, in the same cell. Before a tile was chosen only
// the cell is named.
std::string TerrainGenData::GetLayout() const {
    return terrainPrefabData ? engine::Format("{0} {1} {2}", terrainPrefabData->terrainPrefabID,
                                              terrainPrefabData->rotation, position.ToString())
                             : position.ToString();
}

std::string TerrainGenData::ToString() const {
    return engine::Format("terrainPrefabData: {0}\nposition: {1}\nterrainType: {2}\ngeneratedTerrainID: {3}\n"
                          "terrainID: {4}\nexitDirection: {5}\nentryDirection: {6}\n",
                          terrainPrefabData ? terrainPrefabData->ToString() : "", position.ToString(), terrainType,
                          generatedTerrainID, terrainID, exitDirection, entryDirection) +
           engine::Format("exitConnectingType: {0}\nentyConnectingType: {1}\nareaTypeData: {2}\n"
                          "loadTerrainInitially: {3}\nhasRestStop: {4}\n",
                          exitConnectingType, entyConnectingType, areaTypeData.GetName(), loadTerrainInitially,
                          hasRestStop);
}

} // namespace world
