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

    // In this order during a ride.
    engine::Event<> OnPlayerBusReady;                         // the bus has been fitted out
    engine::Event<> OnRideBootServices;                       // it stands in its place, and is on the screen
    engine::Event<engine::SceneObject&> OnRideBootSceneReady; // tiles come and go; with the first one
    engine::Event<> OnRideBootComplete;                       // the driver drives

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
