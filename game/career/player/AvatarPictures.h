#pragma once
// What the avatars look like: a portrait for the player, a badge for his company.

#include "engine/ui/Sprite.h"
#include "game/career/player/AvatarID.h"

#include <vector>

namespace career {

std::vector<engine::SpriteShape> DrawPortrait(AvatarID id);
std::vector<engine::SpriteShape> DrawCompanyBadge(AvatarID id);

} // namespace career
