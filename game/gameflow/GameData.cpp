#include "game/gameflow/GameData.h"

#include "engine/assets/Resources.h"
#include "game/garage/GarageHelper.h"
#include "game/garage/VehicleBuilder.h"

using namespace engine;

namespace gameflow {

DATA_ASSET_CODE(GameData)

Ref<GameData> GameData::Load() { return Resources::Load<GameData>("Ride/GameData"); }

void SpawnData::SetBus(const garage::VehicleBuildSaveData& build) {
    truckBuildSaveData = build;
    truckBuilderInput = garage::TruckResourcePathManager::GenerateTruckBuilderInput(build);
    garage::GarageHelper::SetEngingeAndTransmissionValues(build, *this);
    Ref<garage::VehicleSO> model;
    if (garage::GarageInfo::Get().truckInfo->TryGetTruckSO(build.truckID, model)) {
        truckType = model->truckType;
    }
}

void GameData::Clear() {
    playableRouteData.source = world::TerrainID::None;
    playableRouteData.destination = world::TerrainID::None;
    playableRouteData.totalDistance = 0.0f;
    playableRouteData.distanceType = jobs::DistanceType::Short;
    vehicleSpawnData.spawnFrom = SpawnFrom::GameData;
    eventManagerEnum = EventManagerEnum::None;
}

} // namespace gameflow
