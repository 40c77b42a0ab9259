#pragma once
// Drawing over the whole of what is bound, for skies, effects and bakes.

#include "engine/render/Material.h"

namespace engine {

// How a transparent material changes the target.
enum class Blending {
    Over,    // what it hides shines through by its alpha
    OnWater, // it is added, times what the target's alpha has above 1: the share that wet ground mirrors
};

// Blends when the material is a transparent one. Values in `more` come before the material's own. The shader makes its
// vertices from their number: usually those of one triangle that covers all. False when it was left out, as its shader
// is still on the way (ShaderRehearsal.h).
bool DrawOverTarget(const Material& material, const ShaderValues* more = nullptr, int vertexCount = 3,
                    Blending blending = Blending::Over);
// Before each picture, and once all that it shows is drawn: what was left out until then holds up no later pass.
void ForgetUnpainted();

} // namespace engine
