#pragma once
// GpsSystem: leads the driver. So far it leads nowhere.

#include "game/gameflow/ride/RideSystem.h"

namespace world {
class AssignedTerrainInfo;
class RoadSetData;
} // namespace world

namespace gameflow {

class GpsSystem : public RideSystem {
    COMPONENT(GpsSystem, RideSystem)

public:
    void InitializeGpsInfoUi() {}
    bool TryDrawRoute() { return false; }
    // Tiles have come or gone.
    void RefreshDestinationAndExtendRoute();

protected:
    void Bind() override;
    void Unbind() override;

private:
    void HandleTile(world::RoadSetData& /*roads*/, world::AssignedTerrainInfo& /*info*/) {
        RefreshDestinationAndExtendRoute();
    }
};

} // namespace gameflow
