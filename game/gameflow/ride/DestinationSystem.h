#pragma once
// DestinationSystem: where the bus begins, where passengers board, and where they are taken. So far the bus begins at
// the first tile's own spawn node, and nobody boards.

#include "game/gameflow/ride/RideSystem.h"

namespace world {
class SpawnNodeItem;
}

namespace gameflow {

class DestinationSystem : public RideSystem {
    COMPONENT(DestinationSystem, RideSystem)

public:
    // Found when the first tile is there; made at run time.
    engine::Ref<world::SpawnNodeItem> SourceSpawnNode;      // where the bus is put
    engine::Ref<world::SpawnNodeItem> SourceNode;           // the stand where passengers board
    engine::Ref<world::SpawnNodeItem> DestinationSpawnNode; // the stand where they leave

    void ResolveSourceItem(); // once, on the first tile
    void UpdateDestination(); // whenever tiles come or go
    void SetNeedToVisitRestStop(bool need);
    bool GetNeedToVisitRestStop() const { return _needToVisitRestStop; }

private:
    bool _needToVisitRestStop = false;
};

} // namespace gameflow
