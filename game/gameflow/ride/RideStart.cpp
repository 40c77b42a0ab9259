#include "game/gameflow/ride/RideStart.h"

#include "engine/core/Format.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/CheckPointSaveData.h"
#include "game/world/ids/ZelIdShims.h"
#include "game/world/tiles/TileDescription.h"

#include <algorithm>
#include <cmath>

using engine::Format;
using engine::ToText;
using world::TerrainGenData;

namespace gameflow {

using Route = std::vector<TerrainGenData>;

static int ApplyInitialTerrainFromGameData(const GameData& ride, Route& route) {
    int matches = 0;
    for (TerrainGenData& tile : route) {
        tile.loadTerrainInitially = world::ZelIdShims::ToTerrainID(tile.terrainID) == ride.playableRouteData.source;
        matches += tile.loadTerrainInitially ? 1 : 0;
    }
    return matches;
}

static bool IsOnTile(engine::Vector3 place, const TerrainGenData& tile) {
    constexpr float highestHill = 100.0f; // metres
    constexpr float noticedLate = 1.0f;   // behind the edge
    const engine::Vector3 middle = tile.position.GetOrigin();
    return std::abs(place.x - middle.x) <= world::tileReach + noticedLate &&
           std::abs(place.y - middle.y) <= highestHill &&
           std::abs(place.z - middle.z) <= world::tileReach + noticedLate;
}

// None when the way has been planned anew since, for another ride between the same cities. A bus that was towed stands
// on another tile than the one from which it was kept.
static const TerrainGenData* FindLeftTile(const Route& route, const CheckPointSaveDataItem& left) {
    const auto kept = std::ranges::find_if(route, [&left](const TerrainGenData& tile) {
        return tile.generatedTerrainID == left.currentGeneratedTerrainID &&
               (left.currentLayout.empty() || left.currentLayout == tile.GetLayout());
    });
    if (kept == route.end() || IsOnTile(left.GetPosition(), *kept)) {
        return kept == route.end() ? nullptr : &*kept;
    }
    const auto other =
        std::ranges::find_if(route, [&left](const TerrainGenData& tile) { return IsOnTile(left.GetPosition(), tile); });
    return other == route.end() ? nullptr : &*other;
}

static int ApplyCheckPointToInitialTerrain(GameManager& ride, Route& route) {
    GameData& data = *ride._gameData;
    const auto item = CheckPointSaveData::Instance()->checkPointSaveDataItem;
    if (!item || item->currentGeneratedTerrainID.empty()) {
        ride.Degrade("No checkpoint save data on this device; falling back to the GameData source rule.");
        return ApplyInitialTerrainFromGameData(data, route);
    }
    const TerrainGenData* const leftOn = FindLeftTile(route, *item);
    if (!leftOn) {
        ride.Degrade("Checkpoint terrain '" + item->currentGeneratedTerrainID +
                     "' is not in the resolved route as it was; the ride begins anew.");
        const PlayableRouteData way = data.playableRouteData;
        data.RestartRide();
        data.playableRouteData = way;
        data.vehicleSpawnData.spawnFrom = SpawnFrom::GameData;
        return ApplyInitialTerrainFromGameData(data, route);
    }
    for (TerrainGenData& tile : route) {
        tile.loadTerrainInitially = &tile == leftOn;
    }
    item->currentGeneratedTerrainID = leftOn->generatedTerrainID;
    item->currentLayout = leftOn->GetLayout();
    if (item->isSaveDataAvailable && item->hasCheckPointPose) {
        ride.MarkResumed();
    }
    return 1;
}

int FlagInitialTerrain(GameManager& ride, Route& route) {
    return ride._gameData->vehicleSpawnData.spawnFrom == SpawnFrom::GameData
               ? ApplyInitialTerrainFromGameData(*ride._gameData, route)
               : ApplyCheckPointToInitialTerrain(ride, route);
}

std::string DescribeInitialTerrain(const GameData& ride) {
    if (ride.vehicleSpawnData.spawnFrom == SpawnFrom::GameData) {
        return Format("terrainID == '{0}' (SpawnFrom.GameData pass)", ToText(ride.playableRouteData.source));
    }
    const auto item = CheckPointSaveData::Instance()->checkPointSaveDataItem;
    return "generatedTerrainID == '" + (item ? item->currentGeneratedTerrainID : "") + "' (checkpoint pass)";
}

} // namespace gameflow
