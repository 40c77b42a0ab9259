#pragma once
// HouseBuilder: the houses of an Indian town. The same plan always gives the same house.
//
// A house stands in the middle of its plot at y = 0, reaches below it where the ground falls, and looks along +z.

#include "game/world/builders/Model.h"

namespace world {

// ShopHouse: shops below, a family or an office above. Villa: a house with a verandah. Cottage: one floor under a
// tiled roof. Flats: four floors and more with balconies. Temple: a painted gate tower, or in any other style a spire
// behind a porch.
GAME_ENUM(HouseKind, int, ShopHouse, Villa, Cottage, Flats, Temple)

// How shop houses and villas are built in a part of the country. Painted: plaster in all colours under a flat roof.
// Tiled: timber, under a pitched roof. Sandstone: with a domed kiosk on the roof. Brick: bare, with white edges.
// Shuttered: ochre and red, with green shutters.
GAME_ENUM(HouseStyle, int, Painted, Tiled, Sandstone, Brick, Shuttered)

struct HousePlan {
    HouseKind kind = HouseKind::ShopHouse;
    float width = 9.0f; // metres along the street
    float depth = 9.0f;
    int floors = 2;
    std::uint32_t seed = 1;
    HouseStyle style = HouseStyle::Painted;
};

Model BuildHouse(const HousePlan& plan);

} // namespace world
