#pragma once
// RouteLoadTypeData: how a ride gets its tiles.

#include "engine/core/Enum.h"
#include "game/world/routes/TerrainGenData.h"

#include <memory>
#include <vector>

namespace world {

GAME_ENUM(RouteLoadType, int, AutoGenerateOrLoadFromSaveData, UseCustomTerrainGenRouteFromGameData)

struct RouteLoadTypeData {
    RouteLoadType loadType = RouteLoadType::AutoGenerateOrLoadFromSaveData;
    bool useSaveData = false; // the tiles that this job had before, when they are known
    std::shared_ptr<const std::vector<TerrainGenData>> terrainGenData; // a route made by hand; it stays as it is
};

} // namespace world
