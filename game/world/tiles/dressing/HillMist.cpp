/*
 * Sets the shaders' global mist from the main camera's height over this tile while the camera is
 * within the tile's square, and takes it back to zero once it has left.
 */
#include "game/world/tiles/dressing/HillMist.h"

#include "engine/maths/Maths.h"
#include "engine/render/Camera.h"
#include "engine/render/ShaderValues.h"
#include "game/world/tiles/TileDescription.h"

#include <cmath>

namespace world {

using engine::Vector3;

COMPONENT_CODE(HillMist)

void HillMist::EachFrame() {
    constexpr float thickest = 1.5f; // times what hangs over the plains, added to that
    const engine::Ref<engine::Camera> camera = engine::Camera::GetMain();
    const Vector3 place = camera ? camera->GetObject().GetPosition() - GetObject().GetPosition() : Vector3{0, 0, 9999};
    const bool isAround = std::max(std::fabs(place.x), std::fabs(place.z)) < tileReach;
    if (isAround || _isAround) {
        // At 25 of 50 metres the share is 0.5 and the mist 0.75.
        const float share = isAround ? engine::SmoothStep(0, 1, place.y / height) : 0.0f;
        engine::ShaderGlobals::Get().SetFloat("_Mist", thickest * share);
    }
    _isAround = isAround;
}

void HillMist::WhenDisabled() {
    // A tile without the camera must not wipe out what another tile has set.
    if (_isAround) {
        engine::ShaderGlobals::Get().SetFloat("_Mist", 0);
    }
}

} // namespace world
