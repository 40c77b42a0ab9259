#pragma once
// Daylight: lets it be a certain hour for the sky, all lamps and everybody who drives.

namespace weather {

// 0..24, of a clear day.
void ShowHour(float hour);

} // namespace weather
