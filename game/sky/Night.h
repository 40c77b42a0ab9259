#pragma once
// How much of the lamps and windows is lit. Lamps come on one after the other while it gets dark.

namespace sky {

// By the height of the sun, in degrees: 0 by day, 1 at night. Shaders and street lamps read it as _Night.
float GetNight(float sunAltitude);

// The share of windows behind which somebody is up, by the hour. They go out in groups.
float GetLitBuildings(float hour); // 0..24

} // namespace sky
