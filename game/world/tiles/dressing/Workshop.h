#pragma once
// Workshop: what a repair yard beside the highway is made of. All are of the town's material, stand at y = 0 and look
// along +z at the road; the platform runs along x.

#include "game/world/builders/Model.h"

namespace world {

// Corrugated sheet over the platform and the lanes on both of its sides, with what hangs and stands below it: tools,
// tyres, drums.
Model BuildWorkshopRoof(float length);
// Where parts are kept: rolling shutters under a long board.
Model BuildWorkshopHall(float width, float depth);

} // namespace world
