#pragma once
// GpsSystem: leads the driver. So far it leads nowhere.

#include "game/gameflow/ride/RideSystem.h"

namespace gameflow {

class GpsSystem : public RideSystem {
    COMPONENT(GpsSystem, RideSystem)

public:
    void InitializeGpsInfoUi() {}
    bool TryDrawRoute() { return false; }
    // Tiles have come or gone.
    void RefreshDestinationAndExtendRoute();
};

} // namespace gameflow
