#include "game/weatherfx/reflections/ScreenSpaceReflections.h"

namespace weatherfx {

void ScreenSpaceReflections::SetEnabled(bool enabled) {
    _enabled = enabled;
    engine::ShaderGlobals::SetKeyword("WFX_SSR_ON", enabled);
}

void VehicleGlassSsr::SetPlayerInterior(std::span<const std::shared_ptr<engine::Material>> glass, bool isInside) {
    for (const std::shared_ptr<engine::Material>& pane : glass) {
        pane->values.SetFloat("_SSRFromResult", isInside ? 0.0f : 1.0f);
    }
}

} // namespace weatherfx
