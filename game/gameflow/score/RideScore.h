#pragma once
// RideScore: judges how the bus is driven: its sensors, the speed limit, what passengers think and feel, and banners.

#include "game/gameflow/ride/RideSystem.h"
#include "game/vehicle/BusEvents.h"

namespace gameflow {

struct EndScreenInput;
class JobRideReputationController;
class PassengerComfortSystem;
class TripScoreDirector;

class RideScore : public RideSystem {
    COMPONENT(RideScore, RideSystem)

public:
    // Made at run time, once there is a bus.
    engine::Ref<JobRideReputationController> reputation;
    engine::Ref<PassengerComfortSystem> comfort;
    engine::Ref<TripScoreDirector> director;

    // Writes into the result what the passengers think of the whole ride. No banner comes any more.
    void Complete(EndScreenInput& result);

protected:
    void Bind() override;
    void Unbind() override;
    void Keep(CheckPointSaveDataItem& left) const override;
    void Resume(const CheckPointSaveDataItem& left) override;

private:
    void JudgeBus();
    void HandleBoarded();
    void HandleAreaChanged(vehicle::ZELAreaType area);

    int _lastTile = -1; // of the way
};

// "ride.judge": tries out what the driver and his passengers hear.
void AddScoreCommand();

} // namespace gameflow
