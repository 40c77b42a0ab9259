#pragma once
// DestinationSystem: where the bus begins, where its passengers board, and where it is to go next. Only a few tiles of
// the way are there at a time: until the last one has come, the bus is led to where the road leaves the farthest one.

#include "game/gameflow/ride/RideSystem.h"
#include "game/world/streaming/RouteAvaialablityTracker.h"

#include <string>

namespace facilities {
class BusStandMapItem;
}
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
    // --- What was found; made at run time ---
    engine::Ref<world::SpawnNodeItem> StartSpawnNodeItem;   // where the bus is put
    engine::Ref<world::SpawnNodeItem> SourceNodeItem;       // the stand where passengers board; none without one
    engine::Ref<world::SpawnNodeItem> DestinationSpawnNode; // the stand where they leave; none before its tile is there
    engine::Ref<world::ZelTerrainMergeItem> DestinationMergeItem; // the road's end that the bus is led to before that
    world::DestinationStatus DestinationStatus = world::DestinationStatus::None;
    engine::Vector3 DestinationPosition; // the place to drive to

    void ResolveSourceItem(); // once, on the first tile
    bool IsUnderWay() const;  // all who waited at the first stand are in
    void UpdateDestination(); // whenever tiles come or go
    void LetPassengersWait(engine::Ref<vehicle::IBus> bus);
    // Whether the job asks for a rest stop, and there is one on the way.
    bool ResolveRestStopRequirement();
    void SetNeedToVisitRestStop(bool need);
    bool GetNeedToVisitRestStop() const { return _needToVisitRestStop; }

private:
    // Of the stands and depots of the first or the last tile.
    void KeepNodesOnWay(const world::TerrainGenData& tile, world::RoadSetData& roads) const;
    void ResolveSourceStand(world::RoadSetData& roads);
    void ResolveStartSpawnNode(world::RoadSetData& roads); // after it: at a depot, or at the stand
    void GiveBox(facilities::BusStandMapItem& stand);      // the bus is to halt there
    void ResolveRealDestination(const world::TerrainGenData& tile, world::RoadSetData& roads);
    void ResolveIntermediaryDestination(const std::string& generatedTerrainID, world::RoadSetData& roads);

    bool _needToVisitRestStop = false;
};

} // namespace gameflow
