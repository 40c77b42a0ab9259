#pragma once
// CheckPointSystem: where the bus is on its route, and where it last stood safely, for when it must be put back.

#include "game/gameflow/ride/RideSystem.h"
#include "game/world/ids/WorldIds.h"

#include <optional>
#include <vector>

namespace gameflow {

class PlayerPositionSerializer;
struct BusWay;

class CheckPointSystem : public RideSystem {
    COMPONENT(CheckPointSystem, RideSystem)

public:
    // Once there is a bus.
    void InitializeCheckPointForRun();
    engine::Ref<PlayerPositionSerializer> GetSerializer() const { return _serializer; }
    // Of the tile under the bus; -1 when that isn't known.
    int GetTerrainIDIndex() const;

    void ResumeLeftRide(); // nothing for one that begins
    // The ride was finished: there is nothing to go on with.
    void ClearCheckPointSaveData();

    // Back into its lane, near where it last drove upright on a road, and farther along when that didn't help for some
    // seconds. Others who are in its place there are taken away. On its way to the first stand it stays before that.
    void RepositionToLastCheckpoint();
    void RepositionNear(engine::Vector3 place); // the same, as if it had last driven there
    bool CanReposition() const { return _hasSafePose; }
    bool HasHadTime() const; // to drive on from where it was put
    // Before the player is helped: with an open door somebody may be out. He is told so.
    bool IsDoorClosed() const;
    // To another place, from which the ride also goes on when the game is left now.
    void TowTo(engine::Vector3 position, engine::Quaternion rotation);
    engine::Event<> OnPlayerRepositioned; // by any of these, or into a bay
    engine::Event<> OnPutBackOnRoad;      // it had lost its way, or couldn't go on

protected:
    void Tick() override;
    void Keep(CheckPointSaveDataItem& left) const override;

private:
    friend struct TestAccess;

    void WelcomeToCity();
    bool IsInTown() const;
    void ShowPlace() const;
    void EachLateFrame();
    bool IsLost();
    void RecordRespawnPose();
    void PutBus();
    engine::Routine Reposition();
    void ChooseRespawnPose();
    void ChoosePlaceBeforeFirstStand();
    bool TryChoosePlace(const BusWay& way, float least);
    std::vector<int> ListLanesNearSafePose(int destination, float apart) const;

    engine::Ref<PlayerPositionSerializer> _serializer;
    std::optional<world::TerrainID> _cityAhead; // on this tile, and he hasn't been welcomed there
    double _nextLookForTown = 0.0;              // game time
    engine::RoutineRef _repositioning;
    double _nextRespawnPoseSampleTime = 0.0;
    engine::Vector3 _safePosition;
    engine::Quaternion _safeRotation;
    bool _hasSafePose = false;
    bool _hasDriven = false;          // else that is where the ride began, or goes on
    engine::Vector3 _respawnPosition; // where it was put last
    bool _hasRespawned = false;
    double _respawnTime = -engine::infinity; // game time
    double _lastUprightTime = 0.0;
};

} // namespace gameflow
