#include "game/world/routes/TerrainGenData.h"

#include "engine/core/Format.h"

#include <algorithm>

namespace world {

bool TerrainGenData::HasMergeData(std::span<const TerrainMergeData> mergeDatas, TerrainMergeDirection direction,
                                  ConnectingRoadType connectingType) {
    return std::ranges::any_of(mergeDatas, [&](const TerrainMergeData& road) {
        return road.mergeDirection == direction &&
               (connectingType == ConnectingRoadType::None || road.connectingRoadType == connectingType);
    });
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
