#pragma once
// Drawing over the whole of what is bound, for skies, effects and bakes.

#include "engine/render/Material.h"

namespace engine {

// Blends when the material is a transparent one. Values in `more` come before the material's own. The shader makes its
// vertices from their number: usually those of one triangle that covers all.
void DrawOverTarget(const Material& material, const ShaderValues* more = nullptr, int vertexCount = 3);

} // namespace engine
