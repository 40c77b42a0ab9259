#pragma once
// TileStock: the models that tiles are dressed with when no table says otherwise. Made once, at first use, and shared
// by all tiles.

#include "game/world/builders/HouseBuilder.h"
#include "game/world/builders/ModelAsset.h"
#include "game/world/builders/TreeBuilder.h"
#include "game/world/tiles/TilePlan.h"

#include <map>
#include <vector>

namespace world {

using ModelAssets = std::vector<ModelAsset>;

struct TileStock {
    std::map<HouseKind, ModelAssets> houses; // of the widths that plots have, see FindHouses
    ModelAsset temple;
    std::map<PlantKind, ModelAssets> plants;
    std::map<TreeKind, ModelAssets> trees; // in gardens, in parks and in the open
    ModelAsset pole, lampPole;
    ModelAsset shelter, platformRoof, tollBooth, tollRoof, scale;
    ModelAsset bench, bin, stopSign, limitSign, board, standBoard, milestone, billboard, gardenWall;

    // Of fuel stations and rest stops.
    ModelAsset stationRoof, pump, pumpWithHoses, priceMast, stationShop, teaStall, restrooms, restMast;
    ModelAsset stationName, stationPrices, pumpFace, restName, restroomName;

    // Faces of boards that name cities, see TileBoard.
    ModelAsset aheadFace, townFace, standFace;

    // Those that fit on a plot of this width, in metres; with as many floors, if there are any.
    std::vector<const ModelAsset*> FindHouses(HouseKind kind, int width, int leastFloors, int mostFloors) const;

    static const TileStock& Get();

private:
    TileStock();
};

} // namespace world
