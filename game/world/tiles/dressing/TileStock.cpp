#include "game/world/tiles/dressing/TileStock.h"

#include "engine/core/Random.h"
#include "engine/core/Workers.h"
#include "engine/maths/Maths.h"
#include "engine/maths/RandomPoints.h"
#include "game/world/builders/GrassBuilder.h"
#include "game/world/builders/StreetProps.h"
#include "game/world/builders/Surfaces.h"
#include "game/world/builders/TreeBuilder.h"
#include "game/world/tiles/dressing/CityBoards.h"
#include "game/world/tiles/dressing/FuelStation.h"
#include "game/world/tiles/dressing/PlaceBuilder.h"
#include "game/world/tiles/dressing/RestPlace.h"

#include <array>
#include <cmath>
#include <tuple>

namespace world {

using engine::Color;
using engine::Quaternion;
using engine::Random;
using engine::Vector2;
using engine::Vector3;

namespace {

const DetailDistances low = {30, 75, 160};
const DetailDistances tall = {35, 100, 450};

ModelAsset MakeProp(const char* name, Model model, const DetailDistances& distances) {
    return ModelAsset::Make(name, std::move(model), GetTownMaterial(), distances);
}

int CountFloors(HouseKind kind, int number) {
    switch (kind) {
    case HouseKind::ShopHouse:
        return 2 + number * 5 % 7 / 3;
    case HouseKind::Flats:
        return std::array{4, 5, 7}[static_cast<std::size_t>(number % 3)];
    case HouseKind::Villa:
        return 1 + number % 2;
    default:
        return 1;
    }
}

// In all widths of plots.
ModelAssets MakeHouses(HouseKind kind, int each) {
    std::vector<HousePlan> plans;
    for (int width : {8, 10, 12, 14}) {
        for (int i = 0; i < each; ++i) {
            const int number = static_cast<int>(plans.size());
            plans.push_back({.kind = kind,
                             .width = static_cast<float>(width) - 0.5f,
                             .depth = kind == HouseKind::Cottage ? 6.0f : 9.2f,
                             .floors = CountFloors(kind, number),
                             .seed = static_cast<std::uint32_t>(number + 1)});
        }
    }
    std::vector<Model> models(plans.size());
    engine::ParallelFor(plans.size(), 1, [&](std::size_t first, std::size_t end) {
        for (std::size_t i = first; i < end; ++i) {
            models[i] = BuildHouse(plans[i]);
        }
    });
    ModelAssets houses;
    for (Model& model : models) {
        houses.push_back(
            ModelAsset::Make(std::string(engine::ToText(kind)), std::move(model), GetTownMaterial(), {32, 100, 1500}));
    }
    return houses;
}

struct TreeSort {
    TreeKind kind;
    float height;
    int count;
    bool isPainted = false;
};

ModelAssets Grow(std::initializer_list<TreeSort> sorts) {
    ModelAssets trees;
    for (const TreeSort& sort : sorts) {
        for (int i = 0; i < sort.count; ++i) {
            const float height = sort.height * (1 + 0.12f * static_cast<float>(i % 3 - 1));
            const DetailDistances distances =
                sort.height < 3 ? DetailDistances{20, 50, 90, 170} : DetailDistances{25, 60, 140, 900};
            trees.push_back(
                ModelAsset::Make(std::string(engine::ToText(sort.kind)),
                                 BuildTree({sort.kind, height, static_cast<std::uint32_t>(i + 1), sort.isPainted}),
                                 GetFoliageMaterial(), distances));
        }
    }
    return trees;
}

// Several trees in one, for land that is only seen from afar.
ModelAssets PlantGroves() {
    Random random(4);
    ModelAssets groves;
    for (std::uint32_t number = 0; number < 5; ++number) {
        Model grove;
        grove.levels.resize(2);
        for (std::uint32_t i = 0; i < 7; ++i) {
            const TreeKind kind = random.Chance(0.3f)   ? TreeKind::Coconut
                                  : random.Chance(0.8f) ? TreeKind::Mango
                                                        : TreeKind::Rain;
            const Model tree = BuildTree({kind, random.Range(7.0f, 10.0f), number * 7 + i});
            const Vector2 place = engine::InsideUnitCircle(random) * 17;
            const auto pose = engine::Matrix4x4::Trs(
                {place.x, -0.4f, place.y}, Quaternion::Euler(0, random.Range(0.0f, 360.0f), 0), Vector3::One());
            grove.levels[0].Append(tree.levels[std::min<std::size_t>(2, tree.levels.size() - 1)], pose);
            grove.levels[1].Append(tree.levels.back(), pose);
        }
        groves.push_back(ModelAsset::Make("Grove", std::move(grove), GetFoliageMaterial(), {170, 1700}));
    }
    return groves;
}

ModelAssets SowGrass() {
    constexpr float patch = 8.0f; // metres
    Random random(9);
    ModelAssets patches;
    for (int number = 0; number < 6; ++number) {
        std::vector<Tuft> tufts;
        for (int i = 0; i < 118; ++i) {
            const Vector2 place = engine::InsideUnitCircle(random) * (patch * 0.6f);
            const Color tint =
                Lerp(Color::FromHex(0xE8F0C8), Color::FromHex(0xF0DC9C), random.Value() * random.Value());
            tufts.push_back({{place.x, -0.02f, place.y},
                             random.Range(0.45f, 0.85f),
                             random.Range(0.0f, 90.0f),
                             random.Chance(0.06f) ? Leaf::Weeds : Leaf::Grass,
                             tint});
        }
        Model model;
        model.levels = {BuildGrass(tufts), BuildGrass(tufts, 0.35f)};
        patches.push_back(ModelAsset::Make("Grass", std::move(model), GetFoliageMaterial(), {34, 85}));
    }
    return patches;
}

} // namespace

TileStock::TileStock() {
    houses = {{HouseKind::ShopHouse, MakeHouses(HouseKind::ShopHouse, 5)},
              {HouseKind::Villa, MakeHouses(HouseKind::Villa, 2)},
              {HouseKind::Cottage, MakeHouses(HouseKind::Cottage, 1)},
              {HouseKind::Flats, MakeHouses(HouseKind::Flats, 3)}};
    temple = ModelAsset::Make("Temple", BuildHouse({.kind = HouseKind::Temple, .width = 9.5f, .depth = 7}),
                              GetTownMaterial(), {40, 120, 1800});
    trees = {{TreeKind::Mango, Grow({{TreeKind::Mango, 8, 3}})},
             {TreeKind::Rain, Grow({{TreeKind::Rain, 10, 2}})},
             {TreeKind::Flame, Grow({{TreeKind::Flame, 7.5f, 1}})},
             {TreeKind::Coconut, Grow({{TreeKind::Coconut, 9.5f, 3}})},
             {TreeKind::Column, Grow({{TreeKind::Column, 10.5f, 3}})},
             {TreeKind::Banana, Grow({{TreeKind::Banana, 3.2f, 2}})}};
    plants = {
        {PlantKind::Avenue,
         Grow({{TreeKind::Rain, 9.5f, 2, true}, {TreeKind::Mango, 8.5f, 2, true}, {TreeKind::Flame, 8, 1, true}})},
        {PlantKind::Street, Grow({{TreeKind::Column, 7.5f, 1}, {TreeKind::Mango, 5.2f, 2, true}})},
        {PlantKind::Bush,
         Grow({{TreeKind::Bush, 1.3f, 2}, {TreeKind::Bougainvillea, 2, 3}, {TreeKind::Banana, 2.8f, 1}})},
        {PlantKind::Median, Grow({{TreeKind::Bougainvillea, 1.25f, 3}, {TreeKind::Bush, 1.0f, 2}})},
        {PlantKind::Grove, PlantGroves()},
        {PlantKind::Grass, SowGrass()}};
    pole = MakeProp("Pole", BuildPole({}), tall);
    lampPole = MakeProp("Lamp Pole", BuildPole({.hasLamp = true}), tall);
    shelter = MakeProp("Bus Shelter", BuildBusShelter(4), tall);
    platformRoof = MakeProp("Platform Roof", BuildPlatformRoof(32), {60, 700});
    tollBooth = MakeProp("Toll Booth", BuildTollBooth(), {60, 400});
    tollRoof = MakeProp("Toll Roof", BuildTollRoof(trunkSection.GetEdge()), {900});
    scale = MakeProp("Scale", BuildScale(), {200});
    bench = MakeProp("Bench", BuildBench(), low);
    bin = MakeProp("Bin", BuildBin(), low);
    stopSign = MakeProp("Stop Sign", BuildRoadSign(RoadSign::BusStop), low);
    limitSign = MakeProp("Limit", BuildRoadSign(RoadSign::Limit), low);
    board = MakeProp("Board", BuildDirectionBoard(), {250});
    const auto makeFace = [](CityBoard kind, float width, float distance) {
        ModelAsset face = ModelAsset::Make("Face", BuildCityBoardFace(kind, width),
                                           GetCityBoards(CityID::Default, StateID::Default), {distance});
        face.castsShadow = false;
        return face;
    };
    stationRoof = MakeProp("Station Roof", BuildStationRoof(28), {70, 200, 1200});
    pump = MakeProp("Pump", BuildPump(false), {40, 90, 260});
    pumpWithHoses = MakeProp("Pump", BuildPump(true), {40, 90, 260});
    priceMast = MakeProp("Price Mast", BuildMast(false), {60, 200, 900});
    stationShop = MakeProp("Station Shop", BuildStationShop(16, 6), {50, 160, 900});
    teaStall = MakeProp("Tea Stall", BuildTeaStall(), {40, 110, 400});
    restrooms = MakeProp("Restrooms", BuildRestrooms(), {50, 140, 600});
    restMast = MakeProp("Rest Mast", BuildMast(true), {60, 200, 900});
    const auto makeStationFace = [](StationBoard board, float width, float distance) {
        ModelAsset face = ModelAsset::Make("Face", BuildStationFace(board, width), GetStationBoards(), {distance});
        face.castsShadow = false;
        return face;
    };
    stationName = makeStationFace(StationBoard::Name, 2.1f, 400);
    stationPrices = makeStationFace(StationBoard::Prices, 2.1f, 300);
    restName = makeStationFace(StationBoard::Rest, 2.1f, 300);
    restroomName = makeStationFace(StationBoard::Restrooms, 1.1f, 60);
    pumpFace = makeStationFace(StationBoard::Pump, 0.8f, 45);
    aheadFace = makeFace(CityBoard::Ahead, 3.6f, 250);
    townFace = makeFace(CityBoard::Town, 3.6f, 250);
    standFace = makeFace(CityBoard::Stand, 3.0f, 160);
    standBoard = MakeProp("Stand Board", BuildStandBoard(), {160});
    milestone = MakeProp("Milestone", BuildMilestone(), low);
    billboard = MakeProp("Billboard", BuildBillboard(1), tall);
    gardenWall = MakeProp("Garden Wall", BuildGardenWall(12, true, 2), {35, 90, 400});
}

std::vector<const ModelAsset*> TileStock::FindHouses(HouseKind kind, int width, int leastFloors, int mostFloors) const {
    const ModelAssets& all = houses.at(kind);
    const std::size_t each = all.size() / 4; // widths of 8, 10, 12 and 14 m
    const auto first = static_cast<std::size_t>(engine::Clamp((width - 8) / 2, 0, 3)) * each;
    std::vector<const ModelAsset*> wide, fitting;
    for (std::size_t i = first; i < first + each; ++i) {
        const int floors = CountFloors(kind, static_cast<int>(i));
        wide.push_back(&all[i]);
        if (floors >= leastFloors && floors <= mostFloors) {
            fitting.push_back(&all[i]);
        }
    }
    return fitting.empty() ? wide : fitting;
}

const TileStock& TileStock::Get() {
    static const TileStock stock;
    return stock;
}

} // namespace world
