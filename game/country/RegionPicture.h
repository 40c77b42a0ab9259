#pragma once
// The outline of some states, cut out of the country's land, for cards that stand for a region.

#include "engine/render/Picture.h"
#include "game/world/ids/WorldIds.h"

#include <vector>

namespace country {

class CountryLand;

// White on clear ground, so that an image can give it any colour; the borders between its states are thinner. Empty
// when none of them has land on the map.
engine::Picture PaintRegion(const CountryLand& land, const std::vector<world::StateID>& states);

} // namespace country
