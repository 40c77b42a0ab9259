#pragma once
// ListenerFades: lets everything that is heard grow silent, or loud again.

#include "engine/scene/Routine.h"

namespace foundation {

// From the present volume down to `amount`; all the way to 0 takes `fadeTime` seconds.
engine::Routine FadeOutAudioListner(float fadeTime, float amount);
// From silence up to `amount`, by 0.2 in `fadeTime` seconds.
engine::Routine FadeInAudioListner(float fadeTime, float amount);

} // namespace foundation
