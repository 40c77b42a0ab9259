/*
 * Marks the tiles of a route that are to be loaded first and counts them. Where the ride spawns
 * from decides the rule: the source terrain of the playable route, or the tile noted in the
 * checkpoint. The checkpoint rule falls back to the source rule when nothing usable is noted or no
 * tile fits.
 */
#include "game/gameflow/ride/RideStart.h"

#include "engine/core/Format.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/CheckPointSaveData.h"
#include "game/world/ids/ZelIdShims.h"

using engine::Format;
using engine::ToText;
using world::TerrainGenData;

namespace gameflow {

using Route = std::vector<TerrainGenData>;

// Writes the flag of each tile, true or false, so marks from an earlier pass don't survive. A
// route that has the source terrain twice gives 2, one without it 0.
static int ApplyInitialTerrainFromGameData(const GameData& ride, Route& route) {
    int matches = 0;
    for (TerrainGenData& tile : route) {
        tile.loadTerrainInitially = world::ZelIdShims::ToTerrainID(tile.terrainID) == ride.playableRouteData.source;
        matches += tile.loadTerrainInitially ? 1 : 0;
    }
    return matches;
}

// The way may have been planned anew since, for another ride between the same cities.
static bool IsLeftOn(const TerrainGenData& tile, const CheckPointSaveDataItem& left) {
    // An empty layout in the checkpoint fits any tile, but the id and the position must agree as
    // well.
    return tile.generatedTerrainID == left.currentGeneratedTerrainID &&
           (left.currentLayout.empty() || left.currentLayout == tile.GetLayout()) &&
           CheckPointSaveDataItem::IsOnTile(left.GetPosition(), tile.position.GetOrigin());
}

static int ApplyCheckPointToInitialTerrain(GameManager& ride, Route& route) {
    GameData& data = *ride._gameData;
    const auto item = CheckPointSaveData::Instance()->checkPointSaveDataItem;
    if (!item || item->currentGeneratedTerrainID.empty()) {
        ride.Degrade("No checkpoint save data on this device; falling back to the GameData source rule.");
        return ApplyInitialTerrainFromGameData(data, route);
    }
    int matches = 0;
    for (TerrainGenData& tile : route) {
        tile.loadTerrainInitially = IsLeftOn(tile, *item);
        matches += tile.loadTerrainInitially ? 1 : 0;
    }
    if (matches == 0) {
        ride.Degrade("Checkpoint terrain '" + item->currentGeneratedTerrainID +
                     "' is not in the resolved route as it was; the ride begins anew.");
        // The playable route is put back after the restart, so the pass below compares with the
        // same source. With spawnFrom switched, DescribeInitialTerrain names that source too.
        const PlayableRouteData way = data.playableRouteData;
        data.RestartRide();
        data.playableRouteData = way;
        data.vehicleSpawnData.spawnFrom = SpawnFrom::GameData;
        return ApplyInitialTerrainFromGameData(data, route);
    }
    // A tile can match without a saved pose; it is flagged then, but the ride doesn't count as
    // resumed.
    if (item->isSaveDataAvailable && item->hasCheckPointPose) {
        ride.MarkResumed();
    }
    return matches;
}

int FlagInitialTerrain(GameManager& ride, Route& route) {
    return ride._gameData->vehicleSpawnData.spawnFrom == SpawnFrom::GameData
               ? ApplyInitialTerrainFromGameData(*ride._gameData, route)
               : ApplyCheckPointToInitialTerrain(ride, route);
}

// Without a checkpoint item the id stays blank in the text.
std::string DescribeInitialTerrain(const GameData& ride) {
    if (ride.vehicleSpawnData.spawnFrom == SpawnFrom::GameData) {
        return Format("terrainID == '{0}' (SpawnFrom.GameData pass)", ToText(ride.playableRouteData.source));
    }
    const auto item = CheckPointSaveData::Instance()->checkPointSaveDataItem;
    return "generatedTerrainID == '" + (item ? item->currentGeneratedTerrainID : "") + "' (checkpoint pass)";
}

} // namespace gameflow
