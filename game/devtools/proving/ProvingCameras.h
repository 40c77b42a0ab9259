#pragma once
// Older cameras, signals and cards, to be seen on the proving ground.

namespace devtools {

// "proving.camera", "proving.signals" and "proving.say".
void AddProvingCameras();

} // namespace devtools
