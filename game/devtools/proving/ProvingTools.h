#pragma once
// What the proving ground has besides its bus.

namespace devtools {

// "proving.panel", "proving.physics", "proving.lean", "proving.rope", "proving.arm" and "proving.tyres".
void AddProvingCommands();

} // namespace devtools
