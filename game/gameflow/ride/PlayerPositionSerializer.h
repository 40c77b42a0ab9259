#pragma once
// PlayerPositionSerializer: follows the bus along the route. Tells others on which tile it is, and keeps a checkpoint
// every five seconds, so that a ride that the player leaves can be gone on with.

#include "game/gameflow/ride/CheckPointSaveData.h"
#include "game/vehicle/BusEvents.h"
#include "game/world/streaming/FindCurrentTerrain.h"

#include <memory>

namespace gameflow {

class GameData;

GAME_ENUM(PlayerPositionSaveMode, int, NotInitialized, WriteSaveData, ClearSaveData)

class PlayerPositionSerializer : public engine::Component, public world::IPlayerPositionHelper {
    COMPONENT(PlayerPositionSerializer, Component)

public:
    using RequiredComponents = engine::ComponentList<world::FindCurrentTerrain>;

    void Init(engine::Ref<world::ITerrainLoader> loader, const GameData& ride);

    engine::Event<world::TerrainID> OnCityReached;    // another one than before
    engine::Event<CheckPointSaveDataItem&> OnKeeping; // with what is known here; others add to it

    int GetTerrainIDIndex() override { return GetCurrentTerrain()->GetTerrainIDIndex(); }
    engine::Ref<world::FindCurrentTerrain> GetCurrentTerrain() const {
        return GetComponent<world::FindCurrentTerrain>();
    }

    void SetPlayerPositionSaveMode(PlayerPositionSaveMode mode) { _playerPositionSaveMode = mode; }
    // The passengers are in: from now on the ride can be gone on with when it is left.
    void BeginKeeping();
    // Says again in which kind of area the bus is, as when it has left a stop.
    void AnnounceArea() const { vehicle::BusEvents::OnAreaChanged.Raise(_area); }
    world::TerrainID GetCurrentTerrainID() const { return _currentTerrainID; }
    bool IsOnHighway() const { return _area == vehicle::ZELAreaType::Highway; }
    // What the driver has just paid for isn't lost when the game is closed.
    void KeepNow() { KeepAt(GetObject().GetPosition(), GetObject().GetForward()); }
    void KeepAt(engine::Vector3 position, engine::Vector3 forward); // as if the bus were there already
    // Writes the record, which also says whether there is a ride to go on with. Does nothing before the ride has begun.
    void Complete();

private:
    void WhenDestroyed() { Complete(); }
    void WhenQuitting() { KeepNow(); }
    void OnClosestTerrainChanged(engine::Ref<engine::SceneObject> tile);
    engine::Routine KeepCheckpoints();
    void RecordCheckpointAt(engine::Vector3 position, engine::Vector3 forward);
    void RecordPlace(engine::Vector3 position, engine::Vector3 forward);

    std::shared_ptr<CheckPointSaveDataItem> _checkPointSaveItem;
    PlayerPositionSaveMode _playerPositionSaveMode = PlayerPositionSaveMode::NotInitialized;
    world::TerrainID _currentTerrainID = world::TerrainID::None; // of the tile under the bus
    std::string _currentGeneratedTerrainID;
    engine::Vector3 _tileMiddle;
    vehicle::ZELAreaType _area = vehicle::ZELAreaType::None; // that of the tile
    bool _isOnline = false;
};

} // namespace gameflow
