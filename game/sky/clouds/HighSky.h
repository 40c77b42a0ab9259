#pragma once
// What stands highest in the sky, painted once and repeated.

#include "engine/render/Texture.h"

#include <memory>

namespace sky {

// Flocks of small clouds in the first channel, streaks of ice in the second.
std::shared_ptr<engine::Texture> PaintHighClouds();

// Stars, as roots of their light, and the dust of the milky way in alpha.
std::shared_ptr<engine::Texture> PaintStars();

} // namespace sky
