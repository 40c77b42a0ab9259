#pragma once
// Workshop: where buses are mended before the pumps of a fuel station.

#include "game/world/builders/Model.h"

namespace world {

// Of the town's material. Corrugated sheet over the platform and the lanes on both of its sides, with what hangs and
// stands below it: tools, tyres, drums. Stands at y = 0 and looks along +z at the road; the platform runs along x.
Model BuildWorkshop();

// The middle of the board's face on the gable, which looks along +x.
inline constexpr engine::Vector3 workshopBoard{6.06f, 6.5f, 0};
inline constexpr float workshopBoardWidth = 2.4f; // metres

} // namespace world
