#include "game/gameflow/ride/PlayerPositionSerializer.h"

#include "engine/maths/Maths.h"
#include "game/facilities/driver/PlayerParameter.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/BusCareSystem.h"
#include "game/gameflow/ride/CabinSystem.h"
#include "game/gameflow/ride/DriverSystem.h"
#include "game/gameflow/ride/GpsSystem.h"
#include "game/gameflow/ride/RestStopSystem.h"
#include "game/gameflow/ride/RideEnd.h"
#include "game/gameflow/ride/RideRoute.h"
#include "game/gameflow/ride/RideWeather.h"
#include "game/gameflow/ride/StopFlow.h"
#include "game/gameflow/score/JobRideReputationController.h"
#include "game/gameflow/score/PassengerComfortSystem.h"
#include "game/gameflow/score/RideScore.h"
#include "game/jobs/records/JobLevelData.h"
#include "game/vehicle/BusEvents.h"
#include "game/vehicle/hud/CityWelcome.h"
#include "game/vehicle/hud/HUDController.h"
#include "game/world/ids/ZelIdShims.h"
#include "game/world/streaming/RouteAvaialablityTracker.h"

#include <algorithm>

using namespace engine;
using facilities::PlayerParameterType;
using vehicle::BusEvents;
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
    _terrainLoader = loader;
    _maxTerrainIndexReached = -1;

    const std::shared_ptr<CheckPointSaveDataItem> old = CheckPointSaveData::Instance()->checkPointSaveDataItem;
    _checkPointSaveItem = std::make_shared<CheckPointSaveDataItem>(old ? *old : CheckPointSaveDataItem());
    _checkPointSaveItem->saveVersion = CheckPointSaveDataItem::currentVersion;
    _checkPointSaveItem->jobID = ride.jobID;
    _checkPointSaveItem->gameType = ride.gameType;
    _checkPointSaveItem->job = ride.job;
    _checkPointSaveItem->busID = ride.vehicleSpawnData.uniqueID;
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
    StartRoutine(KeepCheckpoints());
}

void PlayerPositionSerializer::OnClosestTerrainChanged(Ref<SceneObject> tile) {
    const Ref<world::AssignedTerrainInfo> info = tile->GetComponent<world::AssignedTerrainInfo>();
    if (!info) {
        return;
    }
    if (!_currentGeneratedTerrainID.empty()) {
        _tileEnteredAt = GetObject().GetPosition();
    }
    _currentGeneratedTerrainID = info->generatedTerrainID;
    const TerrainID last = std::exchange(_currentTerrainID, world::ZelIdShims::ToTerrainID(info->terrainID));
    if (last != _currentTerrainID && info->terrainType != TerrainType::Highway) {
        WelcomeToCity();
    }
    _area = GetArea(info->terrainType);
    AnnounceArea();
    UpdateTripProgress();
}

void PlayerPositionSerializer::WelcomeToCity() const {
    const Ref<GameManager> ride = GameManager::GetInstance();
    if (ride && ride->hudController) {
        const TerrainID city = _currentTerrainID;
        ride->hudController->GetComponent<vehicle::CityWelcome>()->Show(
            jobs::GetPlainName(ToText(city)), city == _checkPointSaveItem->destinationTerrain);
    }
}

// It never goes back. Where there is a map, that counts metres: whole tiles would run ahead of it and hold the HUD's
// distance still until the bus has caught up.
void PlayerPositionSerializer::UpdateTripProgress() {
    const Ref<GameManager> ride = GameManager::GetInstance();
    const int index = GetTerrainIDIndex();
    if (index < 0 || (ride && ride->gps && ride->gps->way)) {
        return;
    }
    _maxTerrainIndexReached = std::max(_maxTerrainIndexReached, index);
    const auto count = static_cast<float>(_terrainLoader->GetBoundsAndTerrainInfos().size());
    BusEvents::OnTripProgressUpdated.Raise(Clamp01(static_cast<float>(_maxTerrainIndexReached) / count));
}

Routine PlayerPositionSerializer::KeepCheckpoints() {
    for (;;) {
        co_await Seconds(5);
        RecordCheckpointAt(GetObject().GetPosition(), GetObject().GetForward());
    }
}

static RideSoFar GetRideSoFar() {
    const Ref<GameManager> ride = GameManager::GetInstance();
    if (!ride || !ride->score->reputation) {
        return GameData::Load()->soFar;
    }
    return {.penalty = ride->end->GetTotalPenalty(),
            .seconds = static_cast<float>(ride->stops->GetSecondsIntoRide()),
            .comfort = ride->score->comfort->GetLedger().GetSatisfaction(),
            .opinion = ride->score->reputation->GetOpinion(),
            .food = ride->driver->needs->GetAmount(PlayerParameterType::Hungry),
            .sleep = ride->driver->needs->GetAmount(PlayerParameterType::Sleep),
            .cabin = ride->cabin->GetSoFar(),
            .bus = ride->care->GetBusSoFar(),
            .isRestDone = ride->rest->IsDone(),
            .hour = ride->weather->GetHour()};
}

static std::string GetLayout(const std::string& generatedTerrainID) {
    const Ref<GameManager> ride = GameManager::GetInstance();
    const auto* tile =
        ride ? ride->route->_routeAvaialablityTracker->TryGetTerrainGenData(generatedTerrainID) : nullptr;
    return tile ? tile->GetLayout() : "";
}

// Not where the road behind the bus would be missing: a ride that goes on begins with this tile alone.
void PlayerPositionSerializer::RecordCheckpointAt(Vector3 position, Vector3 forward) {
    constexpr float intoTile = 40.0f; // metres
    if (_tileEnteredAt && Distance(*_tileEnteredAt, position) < intoTile) {
        return;
    }
    CheckPointSaveDataItem& item = *_checkPointSaveItem;
    const bool isNewTile = item.currentGeneratedTerrainID != _currentGeneratedTerrainID;
    item.currentLayout = GetLayout(_currentGeneratedTerrainID);
    item.currentGeneratedTerrainID = _currentGeneratedTerrainID;
    item.currentTerrain = _currentTerrainID;
    item.checkPointPosX = position.x;
    item.checkPointPosY = position.y;
    item.checkPointPosZ = position.z;
    item.checkPointForwardX = forward.x;
    item.checkPointForwardY = forward.y;
    item.checkPointForwardZ = forward.z;
    item.hasCheckPointPose = true;
    const RoadCharges& charges = GameData::Load()->roadCharges; // as they were at this place
    item.moneySpentedInToll = charges.toll;
    item.moneySpentedInWeightCheck = charges.weightCheck;
    item.isTollPaid = charges.isTollPaid;
    item.soFar = GetRideSoFar();
    item.roadEvents = GameData::Load()->roadEvents;
    if (isNewTile) {
        Complete(); // who is torn out of the game loses one tile at most
    }
}

void PlayerPositionSerializer::BeginKeeping() {
    _playerPositionSaveMode = PlayerPositionSaveMode::WriteSaveData;
    RecordCheckpointAt(GetObject().GetPosition(), GetObject().GetForward());
    Complete();
}

void PlayerPositionSerializer::KeepNow() {
    if (_playerPositionSaveMode == PlayerPositionSaveMode::WriteSaveData) {
        RecordCheckpointAt(GetObject().GetPosition(), GetObject().GetForward());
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
