#include "game/gameflow/ride/DestinationSystem.h"

#include "game/gameflow/GameData.h"
#include "game/gameflow/GameManager.h"
#include "game/gameflow/ride/SceneAssetSystem.h"
#include "game/gameflow/ride/StopFlow.h"
#include "game/world/roads/RoadSetData.h"

namespace gameflow {

COMPONENT_CODE(DestinationSystem)

void DestinationSystem::ResolveSourceItem() {
    const PlayableRouteData& route = GetRide()._gameData->playableRouteData;
    world::RoadSetData& roads = *GetRide().assets->GetFirstTerrain();
    SourceSpawnNode = route.spawnResourceID == world::ResourceID::None
                          ? roads._defaultSpawnNodeItem
                          : roads.GetSpawnNode(route.spawnResourceID, true);
}

void DestinationSystem::UpdateDestination() {}

void DestinationSystem::SetNeedToVisitRestStop(bool need) {
    _needToVisitRestStop = need;
    GetRide().stops->RefreshRouteGates();
}

} // namespace gameflow
