#include "game/world/tiles/dressing/TileStock.h"

#include "game/world/builders/HouseBuilder.h"
#include "game/world/builders/StreetProps.h"
#include "game/world/builders/Surfaces.h"
#include "game/world/tiles/TileCatalogue.h"
#include "game/world/tiles/TileDescription.h"
#include "game/world/tiles/TilePlan.h"
#include "game/world/tiles/YardKinds.h"
#include "game/world/tiles/dressing/CityBoards.h"
#include "game/world/tiles/dressing/Depot.h"
#include "game/world/tiles/dressing/FuelStation.h"
#include "game/world/tiles/dressing/PayPlaces.h"
#include "game/world/tiles/dressing/PlaceBuilder.h"
#include "game/world/tiles/dressing/RestPlace.h"
#include "game/world/tiles/dressing/WashBay.h"
#include "game/world/tiles/dressing/Workshop.h"
#include "game/world/tiles/dressing/YardBoards.h"

namespace world {

namespace {

const DetailDistances low = {30, 75, 160};
const DetailDistances tall = {35, 100, 450};

ModelAsset MakeProp(const char* name, Model model, const DetailDistances& distances) {
    return ModelAsset::Make(name, std::move(model), GetTownMaterial(), distances);
}

} // namespace

TileStock::TileStock() {
    pole = MakeProp("Pole", BuildPole({}), tall);
    lampPole = MakeProp("Lamp Pole", BuildPole({.hasLamp = true}), tall);
    medianLamp = MakeProp("Median Lamp", BuildMedianLamp(), {40, 110, 600});
    platformRoof = MakeProp("Platform Roof", BuildPlatformRoof(), {60, 700});
    payBooth = MakeProp("Pay Booth", BuildPayBooth(), {45, 120, 500});
    tollRoof = MakeProp("Toll Roof", BuildTollRoof(trunkSection.GetEdge()), {80, 200, 1200});
    tariffBoard = MakeProp("Tariff Board", BuildTariffBoard(), {60, 120, 400});
    scale = MakeProp("Scale", BuildScale(), {40, 90, 250});
    scaleDisplay = MakeProp("Scale Display", BuildScaleDisplay(), {40, 90, 300});
    stopSign = MakeProp("Stop Sign", BuildRoadSign(RoadSign::BusStop), low);
    narrowsSign = MakeProp("Narrows Sign", BuildRoadSign(RoadSign::Narrows), {60, 200});
    for (const TileDescription& tile : GetTileCatalogue()) {
        for (const TileRoad& road : tile.roads) {
            if (!limitSigns.contains(road.speedLimit)) {
                limitSigns[road.speedLimit] = MakeProp("Limit", BuildLimitSign(road.speedLimit), {25, 60, 200});
            }
        }
    }
    board = MakeProp("Board", BuildDirectionBoard(), {250});
    const auto makeFace = [](CityBoard kind, float width, float distance) {
        ModelAsset face = ModelAsset::Make("Face", BuildCityBoardFace(kind, width),
                                           GetCityBoards(CityID::Default, StateID::Default), {distance});
        face.castsShadow = false;
        return face;
    };
    teaStall = MakeProp("Tea Stall", BuildTeaStall(), {40, 110, 400});
    lorryStall = MakeProp("Lorry Stall", BuildTeaStall(), {40, 110, 400});
    restBed = MakeProp("Rest Bed", BuildRestBed(), {40, 90, 250});
    restrooms = MakeProp("Restrooms", BuildRestrooms(), {50, 140, 600});
    serviceMast = MakeProp("Service Mast", BuildServiceMast(), {60, 200, 900});
    workshop = MakeProp("Workshop", BuildWorkshop(), {60, 180, 1200});
    const std::array<int, 2>& depot = GetYardKind(ForecourtKind::Depot).building;
    const auto depotWidth = static_cast<float>(depot[0]), depotDepth = static_cast<float>(depot[1]);
    depotHall = MakeProp("Depot Hall", BuildDepotHall(depotWidth, depotDepth), {70, 220, 1200});
    depotBand = MakeProp("Depot Band", BuildDepotBand(depotWidth, depotDepth), {70, 220, 1200});
    depotFence = MakeProp("Depot Fence", BuildDepotFence(yard::fence), {40, 120, 500});
    gatePost = MakeProp("Gate Post", BuildGatePost(), {60, 180, 700});
    gateLeaf = MakeProp("Gate Leaf", BuildGateLeaf(yard::gateLeaf), {40, 120, 500});
    washRails = MakeProp("Wash Rails", BuildWashRails(), {50, 120, 400});
    washHut = MakeProp("Wash Hut", BuildWashHut(), {50, 140, 600});
    washGantry = MakeProp("Wash Gantry", BuildWashGantry(), {60, 180, 900});
    washCarriage = MakeProp("Wash Carriage", BuildWashCarriage(), {60, 160, 500});
    washUpperBrush = MakeProp("Upper Brush", BuildWashBrush(3.9f), {60, 160, 500});
    washSideBrush = MakeProp("Side Brush", BuildWashBrush(3.3f), {60, 160, 500});
    const auto makeYardFace = [](YardBoard board, float width, float distance) {
        ModelAsset face = ModelAsset::Make("Face", BuildYardBoardFace(board, width), GetYardBoards(), {distance});
        face.castsShadow = false;
        return face;
    };
    for (const StationBrand brand : engine::EnumValues<StationBrand>()) {
        const auto index = static_cast<std::size_t>(brand);
        fuelStations[index] = {
            .roof = MakeProp("Station Roof", BuildStationRoof(brand, 28), {70, 200, 1200}),
            .pump = MakeProp("Pump", BuildPump(brand, false), {40, 90, 260}),
            .pumpWithHoses = MakeProp("Pump", BuildPump(brand, true), {40, 90, 260}),
            .mast = MakeProp("Price Mast", BuildPriceMast(brand), {60, 200, 900}),
            .shop = MakeProp("Station Shop", BuildStationShop(brand, 16, 6), {50, 160, 900}),
            .name = makeYardFace(static_cast<YardBoard>(index), 2.1f, 400),
        };
    }
    stationPrices = makeYardFace(YardBoard::Prices, 2.1f, 300);
    restName = makeYardFace(YardBoard::Rest, serviceBoardWidth, 500);
    workshopName = makeYardFace(YardBoard::Workshop, workshopBoardWidth, 400);
    washName = makeYardFace(YardBoard::Wash, 2.4f, 400);
    depotName = makeYardFace(YardBoard::Depot, serviceBoardWidth, 500);
    restroomName = makeYardFace(YardBoard::Restrooms, 1.1f, 60);
    pumpFace = makeYardFace(YardBoard::Pump, 0.8f, 45);
    aheadFace = makeFace(CityBoard::Ahead, 3.6f, 250);
    townFace = makeFace(CityBoard::Town, 3.6f, 250);
    standFace = makeFace(CityBoard::Stand, 3.0f, 160);
    gantryFaces = {makeFace(CityBoard::Left, 2.86f, 300), makeFace(CityBoard::Ahead, 2.86f, 300),
                   makeFace(CityBoard::Right, 2.86f, 300)};
    gantry = MakeProp("Gantry", BuildGantry(GantrySpot::panels.back() + 1.5f), {400});
    gantryPanel = MakeProp("Panel", BuildGantryPanel(), {300});
    standBoard = MakeProp("Stand Board", BuildStandBoard(), {160});
    milestone = MakeProp("Milestone", BuildMilestone(), low);
    billboard = MakeProp("Billboard", BuildBillboard(), tall);
    posters = {makeYardFace(YardBoard::TeaPoster, billboardWidth, 500),
               makeYardFace(YardBoard::SweetsPoster, billboardWidth, 500),
               makeYardFace(YardBoard::SareePoster, billboardWidth, 500),
               makeYardFace(YardBoard::GoldPoster, billboardWidth, 500)};
    gardenWall = MakeProp("Garden Wall", BuildGardenWall(12, true, 2), {35, 90, 400});
}

const TileStock& TileStock::Get() {
    static const TileStock stock;
    return stock;
}

} // namespace world
