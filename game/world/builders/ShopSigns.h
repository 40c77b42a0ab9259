#pragma once
// ShopSigns: what stands above all shops, in the script of the state where the player is: see StateBoards.h.

#include "engine/render/Texture.h"

#include <memory>

namespace world {

// All shops show the same sixteen boards: four layers with four of them each, one above the other.
std::shared_ptr<engine::Texture> GetShopSignTexture();

} // namespace world
