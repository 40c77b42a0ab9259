#pragma once
// Older cameras, signals and cards, to be seen on the proving ground.

namespace older {

// "proving.camera", "proving.signals" and "proving.say".
void AddProvingCameras();

} // namespace older
