#pragma once
// The shapes of all icons, in one file for each kind.

#include "engine/ui/Sprite.h"
#include "game/ui/Icons.h"

#include <map>
#include <vector>

namespace ui {

using IconDrawings = std::map<Icon, std::vector<engine::SpriteShape>>;

IconDrawings DrawRewardIcons();
IconDrawings DrawScreenIcons();
IconDrawings DrawActionIcons();
IconDrawings DrawDrivingIcons();

// One white shape.
inline std::vector<engine::SpriteShape> Flat(engine::DistanceFormula formula) { return {{std::move(formula)}}; }

} // namespace ui
