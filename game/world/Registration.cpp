#include "game/foundation/Registration.h"
#include "game/world/builders/BusAccessories.h"
#include "game/world/map/WorldMap.h"
#include "game/world/roads/splines/SplineBuildScheduler.h"
#include "game/world/routes/TerrainPrefab.h"
#include "game/world/tiles/TileScene.h"
#include "game/world/tiles/TileTemplates.h"

namespace world {

extern const foundation::Registration registration = {
    .atRegistration = {STEP(WorldMap::RegisterResources), STEP(TerrainPrefabInfo::Register),
                       STEP(TileTemplates::Register), STEP(RegisterTileScene), STEP(RegisterBusAccessories),
                       STEP(SplineBuildScheduler::ResetStatics)},
};

} // namespace world
