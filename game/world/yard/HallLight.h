#pragma once
// The light of the company's hall, and the company's name in letters of light.

#include "engine/render/LitRoom.h"
#include "engine/render/SceneLighting.h"
#include "engine/scene/SceneObject.h"

#include <string_view>

namespace world {

// `power` of its lamps, 0..1. Lacquer mirrors windows and tubes.
engine::SceneLighting GetHallLight(float power);

// What burns in a bus that stands there: fabrics show from outside, too.
engine::LitRoom GetCabinLight(const engine::SceneObject& bus, float power);

// Eight times as wide as high; its alpha is what covers the wall.
std::shared_ptr<engine::Texture> PaintLightSign(std::string_view text);

} // namespace world
