#pragma once
// DestinationSystem: where the bus begins, where its passengers board, and where it is to go next. Only a few tiles of
// the way are there at a time: until the last one has come, the bus is led to where the road leaves the farthest one.
// Barriers close the roads that lead elsewhere.

#include "game/gameflow/ride/RideSystem.h"
#include "game/world/streaming/RouteAvaialablityTracker.h"

#include <string>

namespace facilities {
class BusStandController;
class BusStandMapItem;
class DepotController;
class StopPoint;
} // namespace facilities
namespace vehicle {
class IBus;
}
namespace world {
class RoadSetData;
class SpawnNodeItem;
class ZelTerrainMergeItem;
} // namespace world

namespace gameflow {

class DestinationSystem : public RideSystem {
    COMPONENT(DestinationSystem, RideSystem)

public:
    engine::Ref<facilities::BusStandController> _busStandController;
    engine::Ref<facilities::StopPoint> _busStopPointMarker; // the ride's one parking box
    engine::Ref<facilities::DepotController> _depotController;
    FIELDS(_busStandController, _busStopPointMarker, _depotController)

    // --- What was found; made at run time ---
    engine::Ref<world::SpawnNodeItem> StartSpawnNodeItem;   // where the bus is put
    engine::Ref<world::SpawnNodeItem> SourceNodeItem;       // the stand where passengers board; none without one
    engine::Ref<world::SpawnNodeItem> DestinationSpawnNode; // the stand where they leave; none before its tile is there
    engine::Ref<world::ZelTerrainMergeItem> DestinationMergeItem; // the road's end that the bus is led to before that
    world::DestinationStatus DestinationStatus = world::DestinationStatus::None;
    engine::Vector3 DestinationPosition; // the place to drive to: also a pump or a rest stop on the way

    engine::Vector3 GetRouteEnd() const; // the last stand, or as far as the route leads now

    void ResolveSourceItem(); // once, on the first tile
    void UpdateDestination(); // whenever tiles come or go
    // Where the bus is put: in its yard, at the first stand, or where it was left. False when there is no such place.
    bool TryGetStart(engine::Vector3& position, engine::Quaternion& rotation) const;
    void LetPassengersWait(engine::Ref<vehicle::IBus> bus);
    // All who waited at the first stand are in, or there was none.
    void SetOut();
    bool IsSourceBoardingDone() const { return _hasSetOut; }
    bool IsUnderWay() const { return !SourceNodeItem || _hasSetOut; }
    // For who wants to go elsewhere before that.
    static constexpr const char* passengersFirst = "Pick up your passengers first.";
    // Opens and closes the barriers at the ends of the loaded tiles: only the route's own way is open, not before all
    // are in, and no way back to a tile that has gone.
    void RefreshRouteGates();

    // Whether the job asks for a rest stop, there is one on the way, and it wasn't visited or passed yet.
    bool ResolveRestStopRequirement();
    void SetNeedToVisitRestStop(bool need);
    void SetRestDone(bool isDone) { _isRestDone = isDone; }
    bool GetNeedToVisitRestStop() const { return _needToVisitRestStop; }

protected:
    void Keep(CheckPointSaveDataItem& left) const override;
    void Resume(const CheckPointSaveDataItem& left) override;

private:
    // Of the stands and depots of the first or the last tile.
    void KeepNodesOnWay(const world::TerrainGenData& tile, world::RoadSetData& roads) const;
    void ResolveSourceStand(world::RoadSetData& roads);
    void ResolveStartSpawnNode(world::RoadSetData& roads); // after it: at a depot, or at the stand
    void GetClearOfBarrier(engine::Vector3& position, engine::Quaternion& rotation) const;
    void GiveBox(facilities::BusStandMapItem& stand); // the bus is to halt there
    void ResolveRealDestination(const world::TerrainGenData& tile, world::RoadSetData& roads);
    void ResolveIntermediaryDestination(const std::string& generatedTerrainID, world::RoadSetData& roads);

    bool _hasSetOut = false;
    bool _needToVisitRestStop = false;
    bool _isRestDone = false;
};

} // namespace gameflow
