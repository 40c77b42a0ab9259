#include "game/world/tiles/TileCatalogue.h"

#include <algorithm>

namespace world {

using engine::Vector2;

namespace {

constexpr Vector2 top{0, tileReach};
constexpr Vector2 bottom{0, -tileReach};
constexpr Vector2 right{tileReach, 0};
constexpr Vector2 left{-tileReach, 0};

// A back street from one arm of a town's main cross to another, round a block.
TileRoad Block(float x, float z) {
    return {.course = {{{0, z}}, {{x, z}, 26}, {{x, 0}}}, .section = streetSection, .speedLimit = 30};
}

// A back street that leaves the main road, which runs from bottom to top, and comes back to it.
TileRoad Loop(float x, float from, float to) {
    return {
        .course = {{{0, from}}, {{x, from}, 26}, {{x, to}, 26}, {{0, to}}}, .section = streetSection, .speedLimit = 30};
}

TileDescription MakeLand() { return {.name = "land", .type = TerrainType::None, .hills = 0, .peaks = 92, .seed = 5}; }

// --- Highways ---

TileDescription MakeStraight() {
    return {.name = "highway",
            .id = TerrainPrefabID::Vertical,
            .roads = {{.course = {{bottom}, {{0, -300}, 560}, {{70, 0}, 380}, {{0, 300}, 560}, {top}}}},
            .forecourts = {{ForecourtKind::FuelStation, 0, -1, 354, 64},
                           {ForecourtKind::Workshop, 0, -1, 700},
                           {ForecourtKind::FuelStation, 0, 1, 686, 64},
                           {ForecourtKind::Workshop, 0, 1, 340}},
            .seed = 7};
}

TileDescription MakeBend() {
    return {.name = "bend",
            .id = TerrainPrefabID::BottomRightCornor,
            .roads = {{.course = {{bottom}, {{0, 0}, 340}, {right}}}},
            .seed = 11};
}

TileDescription MakeRest() {
    return {.name = "rest",
            .id = TerrainPrefabID::Vertical1,
            .roads = {{.course = {{bottom}, {{0, -260}, 900}, {{-40, 60}, 560}, {{0, 320}, 700}, {top}}}},
            .forecourts = {{ForecourtKind::RestStop, 0, -1, 470, 60},
                           {ForecourtKind::FuelStation, 0, -1, 720, 64},
                           {ForecourtKind::RestStop, 0, 1, 560, 60},
                           {ForecourtKind::FuelStation, 0, 1, 330, 64}},
            .seed = 8};
}

TileDescription MakeRestInBend() {
    return {.name = "rest-bend",
            .id = TerrainPrefabID::TopRightCoror,
            .roads = {{.course = {{top}, {{0, 0}, 340}, {right}}}},
            .forecourts = {{ForecourtKind::RestStop, 0, -1, 110, 60},
                           {ForecourtKind::FuelStation, 0, -1, 690, 64},
                           {ForecourtKind::FuelStation, 0, 1, 120, 64},
                           {ForecourtKind::RestStop, 0, 1, 690, 60}},
            .seed = 21};
}

TileDescription MakeTollRoad() {
    return {.name = "toll-road",
            .id = TerrainPrefabID::Vertical2,
            .roads = {{.course = {{bottom}, {top}}}},
            .forecourts = {{ForecourtKind::Weighbridge, 0, -1, 760}, {ForecourtKind::Weighbridge, 0, 1, 264}},
            .tolls = {{0, 512}},
            .seed = 31};
}

// --- Towns ---

TileDescription MakeCity() {
    return {.name = "city",
            .id = TerrainPrefabID::Plus,
            .type = TerrainType::CityLarge,
            .roads = {{.course = {{bottom}, {top}}, .speedLimit = 50, .townFrom = 96, .townTo = 900},
                      {.course = {{left}, {right}}, .speedLimit = 50, .townFrom = 150, .townTo = 874},
                      Block(138, 150),
                      Block(-146, 138),
                      Block(-138, -170),
                      Block(150, -170),
                      Block(272, 290),
                      Block(-286, 276)},
            .crossings = {{0, 1}},
            .forecourts = {{.road = 0, .side = -1, .middle = 222}, {.road = 0, .side = 1, .middle = 222}},
            .parks = {{{66, 74}, 36, true}, {{-208, 196}, 30}, {{-76, -96}, 22}, {{228, -60}, 26}, {{-230, -150}, 24}},
            .townReach = 350,
            .seed = 3};
}

TileDescription MakeMediumCity() {
    return {.name = "town",
            .id = TerrainPrefabID::Plus1,
            .type = TerrainType::CityMedium,
            .roads = {{.course = {{bottom}, {top}}, .speedLimit = 50, .townFrom = 190, .townTo = 900},
                      {.course = {{left}, {right}}, .speedLimit = 50, .townFrom = 250, .townTo = 774},
                      Block(150, -162),
                      Block(-164, -150),
                      Block(-138, 128)},
            .crossings = {{0, 1}},
            .forecourts = {{.road = 0, .side = -1, .middle = 790}, {.road = 0, .side = 1, .middle = 790}},
            .parks = {{{-74, -80}, 30, true}, {{90, 84}, 34}, {{74, -86}, 20}},
            .townReach = 255,
            .hills = 4,
            .seed = 41};
}

TileDescription MakeSmallCity() {
    return {
        .name = "small-town",
        .id = TerrainPrefabID::Two_Way_1,
        .type = TerrainType::CitySmall,
        .roads = {{.course = {{bottom}, {top}}, .speedLimit = 50, .townFrom = 250, .townTo = 860, .zebras = {440, 620}},
                  Loop(-96, -180, -20),
                  Loop(108, -150, 60)},
        .forecourts = {{.road = 0, .side = -1, .middle = 700}, {.road = 0, .side = 1, .middle = 710}},
        .parks = {{{-44, -100}, 26, true}, {{54, -40}, 20}},
        .townReach = 200,
        .hills = 5,
        .seed = 51};
}

TileDescription MakeHillTown() {
    return {.name = "hill-town",
            .id = TerrainPrefabID::Vertical3,
            .type = TerrainType::CityInHill,
            .roads = {{.course = {{bottom}, {{0, -210}, 340}, {{-70, 20}, 240}, {{0, 250}, 340}, {top}},
                       .speedLimit = 40,
                       .townFrom = 210,
                       .townTo = 800,
                       .zebras = {560}}},
            .forecourts = {{.road = 0, .side = -1, .middle = 340}, {.road = 0, .side = 1, .middle = 340}},
            .parks = {{{70, 90}, 28, true}},
            .townReach = 230,
            .hills = 15,
            .peaks = 120,
            .seed = 61};
}

} // namespace

const std::vector<TileDescription>& GetTileCatalogue() {
    static const std::vector<TileDescription> catalogue = {
        MakeLand(),     MakeStraight(), MakeBend(),       MakeRest(),      MakeRestInBend(),
        MakeTollRoad(), MakeCity(),     MakeMediumCity(), MakeSmallCity(), MakeHillTown()};
    return catalogue;
}

const TileDescription* FindTile(std::string_view name) {
    const std::vector<TileDescription>& tiles = GetTileCatalogue();
    const auto tile = std::find_if(tiles.begin(), tiles.end(), [&](const auto& each) { return each.name == name; });
    return tile == tiles.end() ? nullptr : &*tile;
}

int GetTileSceneIndex(std::string_view name) {
    constexpr int first = 20;
    const TileDescription* tile = FindTile(name);
    return tile ? first + static_cast<int>(tile - GetTileCatalogue().data()) : -1;
}

} // namespace world
