#include "game/gameflow/ride/GpsSystem.h"

#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/DestinationSystem.h"
#include "game/gameflow/ride/SceneAssetSystem.h"

namespace gameflow {

COMPONENT_CODE(GpsSystem)

void GpsSystem::Bind() { GetRide().assets->OnTerrainAssetsReady.Add(this, &GpsSystem::HandleTile); }

void GpsSystem::Unbind() { GetRide().assets->OnTerrainAssetsReady.Remove(this, &GpsSystem::HandleTile); }

void GpsSystem::RefreshDestinationAndExtendRoute() { GetRide().destination->UpdateDestination(); }

} // namespace gameflow
