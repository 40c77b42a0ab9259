#pragma once
// TileStock: the models of what stands on tiles whatever part of the country they lie in. Made once, at first use, and
// shared by all tiles.

#include "game/world/builders/ModelAsset.h"
#include "game/world/tiles/dressing/FuelStation.h"

#include <array>
#include <map>

namespace world {

struct TileStock {
    ModelAsset pole, lampPole, medianLamp;
    ModelAsset platformRoof;
    ModelAsset payBooth, tollRoof, tariffBoard, scale, scaleDisplay;
    ModelAsset stopSign, narrowsSign, board, standBoard, milestone, billboard, gardenWall;

    std::map<int, ModelAsset> limitSigns; // by km/h

    struct FuelStation {
        ModelAsset roof, pump, pumpWithHoses, mast, shop, name;
    };
    std::array<FuelStation, engine::memberCount<StationBrand>> fuelStations;
    ModelAsset stationPrices, pumpFace;

    // Of rest stops and workshops.
    ModelAsset teaStall, lorryStall, restBed, restrooms, serviceMast, workshop;
    ModelAsset restName, restroomName, workshopName;
    ModelAsset depotHall, depotBand, depotFence, gatePost, gateLeaf, depotName;
    ModelAsset washRails, washHut, washGantry, washCarriage, washUpperBrush, washSideBrush, washName;

    // Faces of boards that name cities, see TileBoard.
    ModelAsset aheadFace, townFace, standFace;
    std::array<ModelAsset, 3> gantryFaces; // left, ahead, right
    ModelAsset gantry, gantryPanel;
    std::array<ModelAsset, 4> posters; // on billboards

    static const TileStock& Get();

private:
    TileStock();
};

} // namespace world
