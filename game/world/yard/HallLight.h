#pragma once
// The light of the company's hall, and the company's name in letters of light.

#include "engine/render/SceneLighting.h"

#include <string_view>

namespace world {

// `power` of its lamps, 0..1. Lacquer mirrors windows and tubes.
engine::SceneLighting GetHallLight(float power);

// Eight times as wide as high; its alpha is what covers the wall.
std::shared_ptr<engine::Texture> PaintLightSign(std::string_view text);

} // namespace world
