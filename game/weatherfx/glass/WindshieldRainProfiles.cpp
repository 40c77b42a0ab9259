#include "game/weatherfx/glass/WindshieldRainProfiles.h"

#include "engine/maths/Maths.h"
#include "engine/render/MeshRenderer.h"

#include <algorithm>

using engine::MeshRenderer;
using engine::SceneObject;

namespace weatherfx {

using Resolution = MobileRainWiperMask::Resolution;

std::optional<WindshieldRainProfiles::Profile> WindshieldRainProfiles::Find(SceneObject& bus) {
    Profile profile;
    profile.windshieldPath = "Body/Windscreen";
    const engine::Ref<SceneObject> windscreen = bus.FindChild(profile.windshieldPath);
    const auto renderer = windscreen ? windscreen->GetComponent<MeshRenderer>() : nullptr;
    if (!renderer || !renderer->mesh) {
        return std::nullopt;
    }
    const engine::Bounds pane = renderer->mesh->GetBounds();
    profile.rigLocalPosition = bus.InverseTransformPoint(windscreen->TransformPoint(pane.center));
    profile.planeWidth = 2.0f * pane.extents.x;
    profile.planeHeight = 2.0f * pane.extents.y;
    for (const char* path : {"Body/Wiper Left", "Body/Wiper Right"}) {
        const engine::Ref<SceneObject> wiper = bus.FindChild(path);
        if (const auto blade = wiper ? wiper->GetComponent<MeshRenderer>() : nullptr) {
            const engine::Bounds bounds = blade->mesh->GetBounds();
            const float tip = bounds.center.y + bounds.extents.y;
            profile.blades.push_back({path, {0, 0.27f * tip, 0}, {0, tip, 0}}); // the rest of the arm has no rubber
        }
    }
    return profile;
}

Resolution WindshieldRainProfiles::Limit(Resolution resolution, int width) {
    const float share = static_cast<float>(width) / static_cast<float>(resolution.x);
    return share >= 1.0f ? resolution
                         : Resolution{width, std::max(1, engine::RoundToInt(share * static_cast<float>(resolution.y)))};
}

} // namespace weatherfx
