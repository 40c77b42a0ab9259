#include "game/foundation/Registration.h"
#include "game/world/tiles/TileScene.h"
#include "game/world/tiles/TileTemplates.h"

namespace world {

extern const foundation::Registration registration = {
    .atRegistration = {STEP(TileTemplates::Register), STEP(RegisterTileScene)},
};

} // namespace world
