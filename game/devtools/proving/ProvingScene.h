#pragma once
// The scene "proving": a wide plane with a wall, a rail, a ramp and signals, and a bus of the catalogue on it. Tools
// that no ride has are opened there, by "proving.panel" and its kin.

namespace devtools {

void RegisterProvingScene();

} // namespace devtools
