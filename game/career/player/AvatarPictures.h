#pragma once
// What the avatars look like: a portrait for the player, a badge for his company.

#include "engine/ui/Sprite.h"
#include "game/career/player/AvatarID.h"
#include "game/ui/painting/Portraits.h"

#include <vector>

namespace career {

ui::Sitter GetSitter(AvatarID id); // for PaintPortrait
std::vector<engine::SpriteShape> DrawCompanyBadge(AvatarID id);

} // namespace career
