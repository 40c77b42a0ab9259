#pragma once
// ShopSigns: what stands above all shops, in the script of the state where the player is.
//
// All shops show the same sixteen boards, which lie in one texture. It is painted anew between towns, where no shop is
// near enough to be read, so the country may have any number of states.

#include "engine/render/Texture.h"
#include "game/world/ids/WorldIds.h"

#include <memory>

namespace world {

// Four layers with four boards each, one above the other.
std::shared_ptr<engine::Texture> GetShopSignTexture();

// Puts the signs of `state` above all shops as soon as the frames have time for them.
void ShowStateSigns(StateID state);

} // namespace world
