#include "game/gameflow/ride/CheckPointSystem.h"
#include "game/foundation/Layers.h"

#include "engine/core/Format.h"
#include "engine/core/Time.h"
#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"
#include "engine/vehicle/VehicleController.h"
#include "game/foundation/logging/GameDebug.h"
#include "game/gameflow/GameData.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/PlayerPositionSerializer.h"
#include "game/gameflow/ride/RideRoute.h"
#include "game/gameflow/ride/RideTraffic.h"
#include "game/world/ids/ZelIdShims.h"

#include <cmath>

using namespace engine;
using world::TerrainGenData;

namespace gameflow {

COMPONENT_CODE(CheckPointSystem)

void CheckPointSystem::InitializeCheckPointForRun() {
    if (_serializer) {
        return;
    }
    const Ref<SceneObject> bus = GetRide().bus->TruckTransform;
    if (!bus) {
        GetRide().Fail(
            "InitializeCheckPointForRun called with no bus — the serializer tracks the player's terrain from "
            "the bus transform.");
        return;
    }
    const Ref<world::RouteGenTerrainLoader> loader = GetRide().route->_routeGenTerrainLoader;
    _serializer = &bus->AddChild("PlayerPositionSerializer").AddComponent<PlayerPositionSerializer>();
    _serializer->Init(loader, *GetRide()._gameData);
    loader->InitializePlayerPosition(_serializer);
}

int CheckPointSystem::GetTerrainIDIndex() const { return _serializer ? _serializer->GetTerrainIDIndex() : -1; }

// --- Where the ride begins ---

int CheckPointSystem::FlagInitialTerrain(Route& route) {
    return GetRide()._gameData->vehicleSpawnData.spawnFrom == SpawnFrom::GameData
               ? ApplyInitialTerrainFromGameData(route)
               : ApplyCheckPointToInitialTerrain(route);
}

int CheckPointSystem::ApplyInitialTerrainFromGameData(Route& route) {
    const world::TerrainID source = GetRide()._gameData->playableRouteData.source;
    int matches = 0;
    for (TerrainGenData& tile : route) {
        tile.loadTerrainInitially = world::ZelIdShims::ToTerrainID(tile.terrainID) == source;
        matches += tile.loadTerrainInitially ? 1 : 0;
    }
    return matches;
}

int CheckPointSystem::ApplyCheckPointToInitialTerrain(Route& route) {
    const auto item = CheckPointSaveData::Instance()->checkPointSaveDataItem;
    if (!item || item->currentGeneratedTerrainID.empty()) {
        GetRide().Degrade("No checkpoint save data on this device; falling back to the GameData source rule.");
        return ApplyInitialTerrainFromGameData(route);
    }
    int matches = 0;
    for (TerrainGenData& tile : route) {
        tile.loadTerrainInitially = tile.generatedTerrainID == item->currentGeneratedTerrainID;
        matches += tile.loadTerrainInitially ? 1 : 0;
    }
    if (matches == 0) {
        GetRide().Degrade("Checkpoint terrain '" + item->currentGeneratedTerrainID + "' is not in the resolved route.");
        return ApplyInitialTerrainFromGameData(route);
    }
    _isResumed = item->isSaveDataAvailable && item->hasCheckPointPose;
    _leftPosition = {item->checkPointPosX, item->checkPointPosY, item->checkPointPosZ};
    _leftRotation = Quaternion::LookRotation({item->checkPointForwardX, 0.0f, item->checkPointForwardZ});
    return matches;
}

std::string CheckPointSystem::DescribeInitialTerrain() const {
    const GameData& ride = *GetRide()._gameData;
    if (ride.vehicleSpawnData.spawnFrom == SpawnFrom::GameData) {
        return Format("terrainID == '{0}' (SpawnFrom.GameData pass)", ToText(ride.playableRouteData.source));
    }
    const auto item = CheckPointSaveData::Instance()->checkPointSaveDataItem;
    return "generatedTerrainID == '" + (item ? item->currentGeneratedTerrainID : "") + "' (checkpoint pass)";
}

void CheckPointSystem::ClearCheckPointSaveData() {
    if (!_serializer) {
        GetRide().Degrade("Checkpoint clear requested with no PlayerPositionSerializer — a stale checkpoint will "
                          "teleport the player on the NEXT run.");
        return;
    }
    _serializer->SetPlayerPositionSaveMode(PlayerPositionSaveMode::ClearSaveData);
    _serializer->Complete();
}

// --- Where the bus can be put back to ---

void CheckPointSystem::RecordRespawnPose() {
    constexpr double interval = 2.0;
    constexpr float slowest = 1.0f; // m/s
    constexpr float leastUpright = 0.7f;
    constexpr float groundReach = 4.0f; // metres, from 1 m above the road
    const Ref<VehicleController> vehicle = GetRide().bus->GetVehicleController();
    const bool isPlaced = GetRide().GetState() >= GameState::PlayerTruckPositionSet;
    if (!vehicle || !isPlaced || Time::GetNow() < _nextRespawnPoseSampleTime) {
        return;
    }
    _nextRespawnPoseSampleTime = Time::GetNow() + interval;
    const SceneObject& bus = vehicle->GetObject();
    const bool isMoving = std::abs(vehicle->GetForwardSpeed()) > slowest || !_hasSafePose; // it begins well
    if (!isMoving || Dot(bus.GetUp(), Vector3::Up()) < leastUpright) {
        return;
    }
    Hit hit;
    const Ray down{bus.GetPosition() + Vector3::Up(), -Vector3::Up()};
    if (!Physics::Raycast(down, groundReach, hit,
                          {.layers = foundation::MaskOf({foundation::Layer::Terrain, foundation::Layer::Road})})) {
        return;
    }
    _safePosition = bus.GetPosition();
    _safeRotation = bus.GetRotation();
    _hasSafePose = true;
}

// It fell through a gap between tiles or off their edge, or has lain on its side for a while.
bool CheckPointSystem::IsLost() {
    constexpr float deepestRoad = 60.0f; // metres below where the bus last stood
    constexpr float leastUpright = 0.4f;
    constexpr double patience = 5.0; // seconds
    const Ref<SceneObject> bus = GetRide().bus->TruckTransform;
    if (!_hasSafePose || !bus) {
        return false;
    }
    if (Dot(bus->GetUp(), Vector3::Up()) > leastUpright) {
        _lastUprightTime = Time::GetNow();
    }
    return bus->GetPosition().y < _safePosition.y - deepestRoad || Time::GetNow() - _lastUprightTime > patience;
}

void CheckPointSystem::EachLateFrame() {
    RecordRespawnPose();
    if (IsLost()) {
        foundation::GameDebug::LogWarning("[GameManager] The bus can't go on from where it is; putting it back.");
        _lastUprightTime = Time::GetNow();
        RepositionToLastCheckpoint();
    }
}

void CheckPointSystem::RepositionToLastCheckpoint() {
    if (_repositioning) {
        StopRoutine(_repositioning);
    }
    _repositioning = StartRoutine(Reposition());
}

Routine CheckPointSystem::Reposition() {
    const Ref<VehicleController> vehicle = GetRide().bus->GetVehicleController();
    const Ref<Body> body = vehicle ? vehicle->GetComponent<Body>() : Ref<Body>();
    if (!body || !_hasSafePose) {
        GetRide().Degrade("Tow service could not move the bus — no rigidbody on the player vehicle.");
        co_return;
    }
    body->SetKinematic(true);
    body->GetObject().SetPose(_safePosition + Vector3{0.0f, 0.6f, 0.0f}, _safeRotation);
    GetRide().traffic->DespawnTrafficAround(_safePosition);
    OnPlayerRepositioned.Raise();
    co_await Seconds(1);
    body->SetKinematic(false);
}

} // namespace gameflow
