#pragma once
// Night: what the hour of a clear day means for the sky and for all lamps.

namespace world {

// How many of the lamps are lit: 0 by day, 1 at night. They come on one after the other while it gets dark.
float GetNight(float hour);

// The light of the sky, and what shines by itself: lamps, windows, signs. `hour` is 0..24.
void ShowHour(float hour);

} // namespace world
