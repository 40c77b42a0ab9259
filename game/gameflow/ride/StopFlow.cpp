#include "game/gameflow/ride/StopFlow.h"

#include "engine/vehicle/VehicleController.h"
#include "game/cameras/SimCameraLegacyBridge.h"
#include "game/facilities/stops/BusStandController.h"
#include "game/facilities/stops/StopPoint.h"
#include "game/foundation/events/EventID.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/DestinationSystem.h"
#include "game/gameflow/ride/GpsSystem.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/RideEnd.h"
#include "game/gameflow/ride/RideTime.h"
#include "game/gameflow/ride/SceneAssetSystem.h"
#include "game/ui/messages/MessageDisplayPriority.h"
#include "game/world/roads/RoadBlocksController.h"
#include "game/world/roads/RoadSetData.h"

#include <array>

using namespace engine;
using foundation::EventBus;
using foundation::EventID;

namespace gameflow {

COMPONENT_CODE(StopFlow)

void StopFlow::Bind() {
    _busStandController->OnBusParkedOrExitStop.Add(this, &StopFlow::OnBusParkedOrExit);
    _busStandController->OnAllPassengersBoarded.Add(this, &StopFlow::OnAllPassengersBoardedFromBusStop);
    _busStandController->OnPassengersDroppedAtLastStop.Add(this, &StopFlow::OnPassengersDroppedAtLastStop);
}

void StopFlow::Unbind() {
    _busStandController->OnBusParkedOrExitStop.Remove(this, &StopFlow::OnBusParkedOrExit);
    _busStandController->OnAllPassengersBoarded.Remove(this, &StopFlow::OnAllPassengersBoardedFromBusStop);
    _busStandController->OnPassengersDroppedAtLastStop.Remove(this, &StopFlow::OnPassengersDroppedAtLastStop);
}

void StopFlow::OnInitialEngineStart() {
    _sourceBoardingDone = !GetRide().destination->SourceNodeItem;
    GetRide().SetState(_sourceBoardingDone ? GameState::Playing : GameState::WaitingForPassengersBoarding);
}

void StopFlow::OpenStops() { _busStopPointMarker->Initialize(GetRide().bus->GetVehicleController()); }

void StopFlow::RefreshRouteGates() {
    const Ref<world::RoadSetData> city = GetRide().assets->GetFirstTerrain();
    const Ref<world::RoadBlocksController> blocks =
        city && GetRide().destination->SourceNodeItem ? city->GetComponent<world::RoadBlocksController>() : nullptr;
    if (blocks) {
        const auto wayOut =
            _sourceBoardingDone ? GetRide().destination->SourceExit : world::TerrainMergeDirection::None;
        blocks->BlockDirectionsOtherThan(std::array{wayOut});
    }
}

void StopFlow::OnBusParkedOrExit(bool isParked) {
    cameras::SimCameraLegacyBridge& camera = *GetRide().rideCamera;
    isParked ? camera.EnableSpecialCam() : camera.DisableSpecialCam();
}

void StopFlow::OnAllPassengersBoardedFromBusStop() {
    _sourceBoardingDone = true;
    RefreshRouteGates();
    GetRide().time->SetSpeed(1.0f); // the driver may have hurried them
    GetRide().SetState(GameState::Playing);
    GetRide().gps->RefreshDestinationAndExtendRoute();
    EventBus::Publish(EventID::InGameMessage::Disable, "PickUpPassengers");
    _currentTargetDestination = GetRide().destination->GetNeedToVisitRestStop() ? "GotoRestStop" : "DropPassengers";
    EventBus::Publish(EventID::InGameMessage::Show, _currentTargetDestination, ui::MessageDisplayPriority::Medium);
}

void StopFlow::OnPassengersDroppedAtLastStop() {
    if (GetRide().GetState() != GameState::RideCompleted) {
        EventBus::Publish(EventID::InGameMessage::Disable, _currentTargetDestination);
        GetRide().end->OpenEndScreen();
    }
}

void StopFlow::Tick() {
    constexpr float reach = 5.0f;   // metres
    constexpr float slowest = 1.0f; // m/s
    const DestinationSystem& destination = *GetRide().destination;
    if (!GetRide().IsPlaying() || !destination.DestinationSpawnNode ||
        destination.DestinationSpawnNode->GetComponent<facilities::BusStandMapItem>()) {
        return;
    }
    const VehicleController& vehicle = *GetRide().bus->GetVehicleController();
    const float distance = Distance(vehicle.GetObject().GetPosition(), destination.DestinationPosition);
    if (distance < reach && vehicle.GetSpeed() < slowest) {
        OnPassengersDroppedAtLastStop();
    }
}

} // namespace gameflow
