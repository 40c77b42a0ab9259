/*
 * Writes one set of values for metal, smoothness and opacity to all glass materials of a bus.
 */
#include "game/vehicle/GlassReference.h"

namespace vehicle {

COMPONENT_CODE(GlassReference)

void GlassReference::SetGlassProperties(float metallic, float smoothness, float alpha) {
    for (const std::shared_ptr<engine::Material>& material : glass) {
        // Read first, so that the tint survives and only the alpha changes.
        engine::Color color = material->values.GetColor("_Color");
        color.a = alpha;
        material->values.SetColor("_Color", color);
        material->values.SetFloat("_Metallic", metallic);
        material->values.SetFloat("_Smoothness", smoothness);
    }
}

} // namespace vehicle
