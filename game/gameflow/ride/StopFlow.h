#pragma once
// StopFlow: what happens when the bus stands at a stop: boarding, the way on, the end. So far the ride is on as soon as
// the engine runs, and ends where the bus halts at its last stand.

#include "game/gameflow/ride/RideSystem.h"

#include <string>

namespace gameflow {

class StopFlow : public RideSystem {
    COMPONENT(StopFlow, RideSystem)

public:
    std::string _currentTargetDestination; // the message that leads the driver; made at run time

    // The driver has started the engine for the first time.
    void OnInitialEngineStart();
    // Opens and closes the barriers at the ends of the loaded tiles.
    void RefreshRouteGates() {}

protected:
    void Tick() override;
};

} // namespace gameflow
