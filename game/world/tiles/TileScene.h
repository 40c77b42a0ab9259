#pragma once
// The scene "tiles": a row of tiles for developers, with land around, a bus on the highway and some at the stand.

namespace world {

void RegisterTileScene();

// For pictures of whole tiles: clear air, and nothing simpler because it is far away.
void LookFromTheAir();

} // namespace world
