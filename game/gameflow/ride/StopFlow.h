#pragma once
// StopFlow: what happens when the bus stands at a stop: people board at the first stand and leave at the last one. A
// destination without a stand is reached where the bus halts.

#include "game/gameflow/ride/RideSystem.h"

#include <string>

namespace facilities {
class BusStandController;
class StopPoint;
} // namespace facilities

namespace gameflow {

class StopFlow : public RideSystem {
    COMPONENT(StopFlow, RideSystem)

public:
    engine::Ref<facilities::BusStandController> _busStandController;
    engine::Ref<facilities::StopPoint> _busStopPointMarker; // the ride's one parking box
    FIELDS(_busStandController, _busStopPointMarker)

    std::string _currentTargetDestination; // the message that leads the driver; made at run time

    // All who waited at the first stand are in, or there was none.
    bool IsSourceBoardingDone() const { return _sourceBoardingDone; }

    // The driver has started the engine for the first time.
    void OnInitialEngineStart();
    // From now on the box notices the bus.
    void OpenStops();
    // The first city can't be left before all who wait there are in: its stand would go with its tile.
    void RefreshRouteGates();

protected:
    void Bind() override;
    void Unbind() override;
    void Tick() override;

private:
    void OnBusParkedOrExit(bool isParked);
    void OnAllPassengersBoardedFromBusStop();
    void OnPassengersDroppedAtLastStop();

    bool _sourceBoardingDone = false;
};

} // namespace gameflow
