#include "game/gameflow/ride/StopFlow.h"

#include "engine/vehicle/VehicleController.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/DestinationSystem.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/RideEnd.h"

using namespace engine;

namespace gameflow {

COMPONENT_CODE(StopFlow)

void StopFlow::OnInitialEngineStart() { GetRide().SetState(GameState::Playing); }

void StopFlow::Tick() {
    constexpr float reach = 5.0f;   // metres
    constexpr float slowest = 1.0f; // m/s
    const DestinationSystem& destination = *GetRide().destination;
    if (!GetRide().IsPlaying() || !destination.DestinationSpawnNode) {
        return;
    }
    const VehicleController& vehicle = *GetRide().bus->GetVehicleController();
    const float distance = Distance(vehicle.GetObject().GetPosition(), destination.DestinationPosition);
    if (distance < reach && vehicle.GetSpeed() < slowest) {
        GetRide().end->OpenEndScreen();
    }
}

} // namespace gameflow
