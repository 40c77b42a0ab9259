#include "game/gameflow/ride/PlayerPositionSerializer.h"

#include "game/gameflow/GameData.h"
#include "game/vehicle/BusEvents.h"
#include "game/world/ids/ZelIdShims.h"

using namespace engine;
using vehicle::ZELAreaType;
using world::TerrainID;
using world::TerrainType;

namespace gameflow {

COMPONENT_CODE(PlayerPositionSerializer)

static ZELAreaType GetArea(TerrainType type) {
    switch (type) {
    case TerrainType::CityLarge:
        return ZELAreaType::CityLarge;
    case TerrainType::Highway:
        return ZELAreaType::Highway;
    case TerrainType::CityMedium:
        return ZELAreaType::CityMedium;
    case TerrainType::CityInHill:
        return ZELAreaType::CityHill;
    case TerrainType::CitySmall:
    case TerrainType::None:
        break;
    }
    return ZELAreaType::CitySmall;
}

void PlayerPositionSerializer::Init(Ref<world::ITerrainLoader> loader, const GameData& ride) {
    _isOnline = ride.gameMode == GameMode::Online;

    const std::shared_ptr<CheckPointSaveDataItem> old = CheckPointSaveData::Instance()->checkPointSaveDataItem;
    _checkPointSaveItem = std::make_shared<CheckPointSaveDataItem>(old ? *old : CheckPointSaveDataItem());
    _checkPointSaveItem->saveVersion = CheckPointSaveDataItem::currentVersion;
    _checkPointSaveItem->jobID = ride.jobID;
    _checkPointSaveItem->gameType = ride.gameType;
    _checkPointSaveItem->job = ride.job;
    _checkPointSaveItem->busID = ride.vehicleSpawnData.uniqueID;
    _checkPointSaveItem->ticketPrice = ride.ticketPrice;
    _checkPointSaveItem->levelEndReward = ride.levelEndReward;
    _checkPointSaveItem->destinationTerrain = ride.playableRouteData.destination;
    _checkPointSaveItem->destinationResource = ride.playableRouteData.destinationResourceID;
    _checkPointSaveItem->sourceTerrain = ride.playableRouteData.source;
    _checkPointSaveItem->currentTerrain = ride.playableRouteData.source;
    _currentTerrainID = ride.playableRouteData.source;

    const Ref<world::FindCurrentTerrain> finder = GetCurrentTerrain();
    finder->Initialize(loader);
    const Ref<foundation::FindClosestTransform> closest = finder->GetFindClosestTransform();
    closest->OnClosestTransformChanged.Add(this, &PlayerPositionSerializer::OnClosestTerrainChanged);
    if (closest->GetClosestTransform()) {
        OnClosestTerrainChanged(closest->GetClosestTransform());
    }
}

void PlayerPositionSerializer::OnClosestTerrainChanged(Ref<SceneObject> tile) {
    const Ref<world::AssignedTerrainInfo> info = tile->GetComponent<world::AssignedTerrainInfo>();
    if (!info) {
        return;
    }
    _currentGeneratedTerrainID = info->generatedTerrainID;
    _tileMiddle = tile->GetPosition();
    const TerrainID last = std::exchange(_currentTerrainID, world::ZelIdShims::ToTerrainID(info->terrainID));
    if (last != _currentTerrainID && info->terrainType != TerrainType::Highway) {
        OnCityReached.Raise(_currentTerrainID);
    }
    _area = GetArea(info->terrainType);
    AnnounceArea();
}

Routine PlayerPositionSerializer::KeepCheckpoints() {
    while (_playerPositionSaveMode == PlayerPositionSaveMode::WriteSaveData) {
        RecordCheckpointAt(GetObject().GetPosition(), GetObject().GetForward());
        co_await Seconds(5);
    }
}

void PlayerPositionSerializer::RecordCheckpointAt(Vector3 position, Vector3 forward) {
    const bool isNewTile = _checkPointSaveItem->currentGeneratedTerrainID != _currentGeneratedTerrainID;
    if (CheckPointSaveDataItem::IsOnTile(position, _tileMiddle)) { // else it is known in a frame on which one it is
        RecordPlace(position, forward);
    }
    OnKeeping.Raise(*_checkPointSaveItem);
    if (isNewTile) {
        Complete(); // a player torn out of the game loses one tile at most
    }
}

void PlayerPositionSerializer::RecordPlace(Vector3 position, Vector3 forward) {
    CheckPointSaveDataItem& item = *_checkPointSaveItem;
    item.currentGeneratedTerrainID = _currentGeneratedTerrainID;
    item.currentTerrain = _currentTerrainID;
    item.checkPointPosX = position.x;
    item.checkPointPosY = position.y;
    item.checkPointPosZ = position.z;
    item.checkPointForwardX = forward.x;
    item.checkPointForwardY = forward.y;
    item.checkPointForwardZ = forward.z;
    item.hasCheckPointPose = true;
}

void PlayerPositionSerializer::BeginKeeping() {
    _playerPositionSaveMode = PlayerPositionSaveMode::WriteSaveData;
    KeepNow();
    StartRoutine(KeepCheckpoints());
}

void PlayerPositionSerializer::KeepAt(Vector3 position, Vector3 forward) {
    if (_playerPositionSaveMode == PlayerPositionSaveMode::WriteSaveData) {
        RecordCheckpointAt(position, forward);
        Complete();
    }
}

void PlayerPositionSerializer::Complete() {
    if (_isOnline || _playerPositionSaveMode == PlayerPositionSaveMode::NotInitialized) {
        return;
    }
    const GameData& ride = *GameData::Load();
    _checkPointSaveItem->passengerCount = ride.passengerCount;
    _checkPointSaveItem->extraIncome = ride.levelRewardData.extraIncome;
    _checkPointSaveItem->isSaveDataAvailable = _playerPositionSaveMode == PlayerPositionSaveMode::WriteSaveData;
    CheckPointSaveData::Instance()->checkPointSaveDataItem = _checkPointSaveItem;
    CheckPointSaveData::Save();
}

} // namespace gameflow
