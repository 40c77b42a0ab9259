#pragma once
// Drawing over the whole of what is bound, for skies, effects and bakes.

#include "engine/render/Material.h"

namespace engine {

// Blends when the material is a transparent one. Values in `more` come before the material's own.
void DrawOverTarget(const Material& material, const ShaderValues* more = nullptr);

} // namespace engine
