#pragma once
// YardBoards: the boards of yards, which say in English and in the script of the state what there is.
//
// A face is a flat piece of its own in front of a board, mast or pump. All of them share one material.

#include "engine/render/Material.h"
#include "game/world/builders/Model.h"

#include <memory>

namespace world {

// The names of the brands, in the order of StationBrand: on roof, mast and shop of a fuel station. Prices: on the mast.
// Pump: what it shows. Rest and Restrooms: at rest stops. Workshop, Wash: where buses are mended and washed.
// Depot: where they start. The last ones hang on billboards: see RoadPosters.h.
GAME_ENUM(YardBoard, int, UrjaName, NeelamName, HaritName, Prices, Pump, Rest, Restrooms, Workshop, Wash, Depot,
          TeaPoster, SweetsPoster, SareePoster, GoldPoster)

// Looks along +z, with its middle at the origin. `width` in metres.
Model BuildYardBoardFace(YardBoard board, float width);
std::shared_ptr<engine::Material> GetYardBoards();

} // namespace world
