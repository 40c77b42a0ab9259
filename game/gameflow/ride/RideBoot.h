#pragma once
// RideBoot: leads a ride from its scene to the driver's first metre: the route, the first tile, the bus in its place,
// the loading screen away, the engine started. Each step waits for the one before it.

#include "game/gameflow/GameState.h"
#include "game/gameflow/ride/RideSystem.h"

#include <string>

namespace gameflow {

class RideBoot : public RideSystem {
    COMPONENT(RideBoot, RideSystem)

public:
    bool _ownsTerrainBoot = true; // off in scenes that bring their own land
    FIELDS(_ownsTerrainBoot)

protected:
    void Bind() override;
    void Unbind() override;

private:
    friend struct TestAccess;

    engine::Routine WhenStarted();
    engine::Routine RunBootServices();
    void StartRideBoot();
    engine::Routine RunRideBoot();
    engine::Routine ComposeAndPlacePlayerBus();
    bool TryPlacePlayerBus();
    void EquipPlayerBus();
    engine::Routine RunRideStart();
    engine::Routine PrepareRideStart();
    engine::Routine WaitForBusOnRoad();
    engine::Routine LeaveLoadingScreen();
    bool IsRoadUnder(engine::Vector3 point) const;
    engine::Routine CompleteRideStart();
    void LeaveFailedRide(BootPhase phase, const std::string& reason);

    engine::Vector3 _busPlacedPosition;
    bool _hasBegun = false;
};

} // namespace gameflow
