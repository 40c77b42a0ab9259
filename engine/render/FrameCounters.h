#pragma once
// The counters of the frame that is being drawn.

#include "engine/render/Renderer.h"

namespace engine {

inline RenderCounters frameCounters;

} // namespace engine
