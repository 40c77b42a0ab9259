#include "game/gameflow/ride/GpsSystem.h"

#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/DestinationSystem.h"
#include "game/gameflow/ride/DetourSystem.h"
#include "game/gameflow/ride/PlayerBusSystem.h"
#include "game/gameflow/ride/RideWay.h"
#include "game/gameflow/ride/SceneAssetSystem.h"
#include "game/gameflow/ride/StopFlow.h"
#include "game/traffic/gps/RouteGuide.h"

using engine::Vector3;

namespace gameflow {

COMPONENT_CODE(GpsSystem)

void GpsSystem::Bind() { GetRide().assets->OnTerrainAssetsReady.Add(this, &GpsSystem::HandleTile); }

void GpsSystem::Unbind() { GetRide().assets->OnTerrainAssetsReady.Remove(this, &GpsSystem::HandleTile); }

void GpsSystem::InitializeGpsInfoUi() {
    if (way) {
        way->Begin(GetRide().bus->TruckTransform);
    }
}

bool GpsSystem::TryDrawRoute() {
    const Vector3 destination = GetRide().destination->DestinationPosition;
    if (!way || !GetRide().bus->TruckTransform || destination == Vector3::Zero()) {
        return false;
    }
    way->CountProgress(!GetRide().detours->HasPlace() && GetRide().stops->IsSourceBoardingDone());
    way->GetGuide().LeadTo(destination);
    return true;
}

void GpsSystem::RefreshDestinationAndExtendRoute() {
    GetRide().destination->UpdateDestination();
    if (const std::optional<Vector3> detour = GetRide().detours->FindPlace()) {
        GetRide().destination->DestinationPosition = *detour;
    }
    TryDrawRoute();
}

} // namespace gameflow
