#pragma once
// RideScore: judges how the bus is driven: its sensors, the speed limit, what passengers think, banners, and fines.

#include "game/gameflow/ride/RideSystem.h"
#include "game/vehicle/BusEvents.h"

namespace gameflow {

struct EndScreenInput;
class JobRideReputationController;
class TripScoreDirector;

class RideScore : public RideSystem {
    COMPONENT(RideScore, RideSystem)

public:
    // Made at run time, once there is a bus.
    engine::Ref<JobRideReputationController> reputation;
    engine::Ref<TripScoreDirector> director;

    // Writes into the result what the passengers think of the whole ride. No banner comes any more.
    void Complete(EndScreenInput& result);

protected:
    void Bind() override;
    void Unbind() override;

private:
    void JudgeBus();
    void CrashOccured();
    void HandleAreaChanged(vehicle::ZELAreaType area);

    int _lastTile = -1; // of the way
};

} // namespace gameflow
