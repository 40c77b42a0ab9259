#pragma once
// How much of the lamps is lit at an hour: 0 by day, 1 at night. They come on one after the other while it gets dark.
// Shaders and street lamps read it as _Night.

namespace sky {

float GetNight(float hour); // 0..24

} // namespace sky
