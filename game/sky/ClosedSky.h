#pragma once
// What clouds do to the light of a clear sky, once the drivers have set it.

#include "engine/render/SceneLighting.h"

namespace sky {

// A closed cover greys all light; 1 hides all of the sky.
void CloseSky(engine::SceneLighting& lighting, float share);

// Clouds that bring rain have grown so far: they stand lit before a sky of slate.
void GrowTowers(engine::SceneLighting& lighting, float share);

} // namespace sky
