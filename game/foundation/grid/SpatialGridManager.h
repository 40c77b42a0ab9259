#pragma once
// SpatialGridManager: tells its clients four times a second who is near them, roughly: street lights learn that the bus
// comes.

#include "game/foundation/grid/SpatialHashGrid.h"

namespace foundation {

class SpatialGridManager : public engine::Component {
    COMPONENT(SpatialGridManager, Component)

public:
    static constexpr float cellSize = 100.0f; // metres

    // Adds these and begins to update all.
    void Initialize(const std::vector<engine::Ref<GridClient>>& gridClients = {});

    // One that is there already is ignored.
    void AddClient(GridClient& gridClient);
    void RemoveClient(GridClient& gridClient);

private:
    engine::Routine KeepUpdating();
    void UpdateClients();

    SpatialHashGrid _spatialHashGrid{cellSize};
    std::vector<engine::Ref<GridClient>> _gridClients; // in the order of adding
    engine::RoutineRef _updating;
};

} // namespace foundation
