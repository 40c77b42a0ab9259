#include "game/gameflow/GameData.h"

#include "engine/assets/Resources.h"
#include "game/garage/GarageInfo.h"

using namespace engine;

namespace gameflow {

DATA_ASSET_CODE(GameData)

Ref<GameData> GameData::Load() { return Resources::Load<GameData>("Ride/GameData"); }

void GameData::Clear() {
    playableRouteData.source = world::TerrainID::None;
    playableRouteData.destination = world::TerrainID::None;
    playableRouteData.totalDistance = 0.0f;
    playableRouteData.distanceType = jobs::DistanceType::Short;
    vehicleSpawnData.spawnFrom = SpawnFrom::GameData;
    eventManagerEnum = EventManagerEnum::None;
}

} // namespace gameflow
