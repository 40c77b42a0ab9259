#pragma once
// CloudVolume: a piece of sky full of fair-weather heaps as a body of small cells, through which cloudsraymarch.glsl
// goes. It repeats on all sides. Textures have a layer for each height, from the foot upwards.

#include "engine/render/Texture.h"

#include <memory>

namespace sky {

struct CloudVolume {
    // How far it is to the surface: below a half outside, above it inside. Red has a layer and green the next one, so
    // that one reading is enough for both.
    std::shared_ptr<engine::Texture> shape;
    // Round knobs in the same way, for what is smaller than a cell.
    std::shared_ptr<engine::Texture> detail;
    // Red, green and blue are the light that arrives from the east, the west and above.
    std::shared_ptr<engine::Texture> light;

    static CloudVolume Paint();
    // Other threads paint it after the first call; null until then.
    static const CloudVolume* Find();
};

} // namespace sky
